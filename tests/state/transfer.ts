import type { ApiResult } from '../../src/foundation/client/api';
import type { ChroniclePage, ProgressAnswer, Stocks } from '../../src/foundation/client/wire';
import type { Device, Game } from './device';

/** What a device remembers of its exchange with the server. */
export interface Memory {
  /** The account whose game the device holds. */
  user: string;
  cursor: string;
  sent: Set<string>;
  /** The state that was saved last. */
  mark: string;
  /** The values on which device and server last agreed. */
  agreed: Partial<Stocks>;
}

export const noMemory = (): Memory => ({ user: '', cursor: '', sent: new Set(), mark: '', agreed: {} });

const bodyOf = <T>(answer: ApiResult | null) => (answer?.status === 200 ? (answer.data as T) : null);

const stateOf = ({ player, guards, eagle, missions }: Game) => ({
  ...player.snapshot(),
  guards: guards.snapshot(),
  eagle: eagle.until(),
  missions: missions.snapshot(),
});

function markOf(game: Game): string {
  const { chronicle, messages, bag } = game;
  return JSON.stringify([stateOf(game), chronicle.exportAll().length, messages.pending().length, bag.total()]);
}

function adopt(
  { player, eagle, missions }: Game,
  memory: Memory,
  answer: ProgressAnswer,
  { hp, coins, elixir }: Partial<Stocks>,
) {
  player.adopt(answer, { hpSent: hp, coinsSent: coins, elixirSent: elixir });
  memory.agreed = { hp: answer.hp, coins: answer.coins, elixir: answer.elixir };
  eagle.adopt(answer.eagle);
  missions.adopt(answer.missions);
}

export const STOCKS = ['coins', 'elixir', 'hp'] as const;

const BATCH = 10;

/** Sends rows until a batch doesn't get through; `sent` hears of each that did. */
async function upload<Row>(
  { api }: Game,
  path: 'inbox' | 'chronicle',
  rows: Row[],
  sent: (batch: Row[]) => void,
): Promise<void> {
  for (let i = 0; i < rows.length; i += BATCH) {
    const batch = rows.slice(i, i + BATCH);
    if (!bodyOf(await api.call(path, { method: 'POST', body: { rows: batch } }))) return;
    sent(batch);
  }
}

async function push(game: Game, memory: Memory): Promise<void> {
  const { api, messages, bag, chronicle } = game;
  const mark = markOf(game);
  const state = stateOf(game);
  const body = { ...state, agreed: { ...memory.agreed } };
  // Should the answer get lost, nobody knows whether these values arrived: they count as changed until one comes.
  for (const name of STOCKS) if (state[name] !== memory.agreed[name]) memory.agreed[name] = -1;
  const saved = bodyOf<ProgressAnswer>(await api.call('progress', { method: 'PUT', body }));
  if (!saved) return;
  adopt(game, memory, saved, state);
  memory.mark = mark;

  await upload(game, 'inbox', messages.pending(), (batch) => messages.markSent(batch.map(({ id }) => id)));
  bag.adopt(bodyOf(await api.call('inventory', { method: 'PUT', body: bag.snapshot() })));
  const rows = chronicle.exportAll().filter(({ id }) => !memory.sent.has(id));
  const wire = rows.map(({ place, ...row }) => ({ ...row, key: place }));
  await upload(game, 'chronicle', wire, (batch) => {
    for (const { id } of batch) memory.sent.add(id);
  });
}

/** False when the progress didn't come: then nothing may be sent. */
async function pull(game: Game, memory: Memory): Promise<boolean> {
  const { api, guards, messages, bag, chronicle } = game;
  const progress = bodyOf<ProgressAnswer | { exists: false }>(await api.call('progress'));
  if (progress && progress.exists !== false) {
    adopt(game, memory, progress, memory.agreed);
    guards.adopt(progress.guards);
  }
  await messages.sync();
  bag.adopt(bodyOf(await api.call('inventory')));
  for (let more = true; more;) {
    const page = bodyOf<ChroniclePage>(await api.call(`chronicle?limit=${2 * BATCH}&after=${memory.cursor}`));
    if (!page) break;
    chronicle.mergeRemote(page.rows.map(({ key, at, ...row }) => ({ ...row, place: key, at: Date.parse(at) })));
    ({ cursor: memory.cursor, more } = page);
  }
  return progress !== null;
}

/** What follows a sign-in. */
export async function exchange(device: Device, memory: Memory): Promise<void> {
  await device.run(async (game) => {
    const { auth, player, placeops, stored, recount } = game;
    const { id = '', name = '' } = auth.currentUser() ?? {};
    if (memory.user && memory.user !== id) {
      stored.clearStored('handover');
      Object.assign(memory, noMemory());
    }
    player.setName(name);
    // The server's older state must not come over what was done here since.
    if (memory.user && memory.mark !== markOf(game)) await push(game, memory);
    if (await pull(game, memory)) {
      memory.user = id;
      await push(game, memory);
    }
    await placeops.reconcile();
    await placeops.flush();
    recount();
  });
}
