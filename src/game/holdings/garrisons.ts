import { placeState, publishGuards } from '../../foundation/client/api';
import { asText, isRecord, storedRecord } from '../../foundation/stored';
import { poiKey, type KeyedPlace } from '../chronicle/key';
import { isMine, isOwned, tenyleges } from '../chronicle/owner';
import { sendPlaces } from '../chronicle/placeops';
import { myPlaces, type OwnedPlace } from '../chronicle/queries';
import { guardsAt, setRemote } from '../guards/guards';
import { player } from '../player/player';

/** The garrisons that the server knows of, by place, as `garrisonText` writes them. */
type Told = Record<string, string>;

const told = storedRecord<Told>({
  name: 'guards.told',
  read: (stored) =>
    isRecord(stored) ? Object.fromEntries(Object.entries(stored).map(([key, text]) => [key, asText(text)])) : undefined,
});

/**
 * The garrison as text, to compare with what the server was told; empty without one. The text contains `since`, because
 * a new claim of the place clears the garrison on the server.
 */
function garrisonText({ key, since }: OwnedPlace): string {
  const guards = guardsAt(key);
  return guards ? [since, guards.n, guards.until].join() : '';
}

function publish({ key, type, name, lon, lat, claims }: OwnedPlace): Promise<boolean> {
  const { n, until } = guardsAt(key) ?? { n: 0, until: 0 };
  const end = n > 0 ? new Date(until).toISOString() : null;
  return publishGuards({ key, type, name, lon, lat, claims, n, until: end });
}

async function tellChanges(): Promise<void> {
  // The server accepts guards only from the player whom it knows as the place's holder.
  if (!(await sendPlaces())) return;
  const known = told.get() ?? {};
  const held = myPlaces().filter(({ key }) => tenyleges(key).owner === player.name);
  const places = held.map((place) => ({ place, text: garrisonText(place), before: known[place.key] ?? '' }));
  if (places.every(({ text, before }) => text === before)) return;

  const rows = places.map(async ({ place, text, before }) => {
    const isKnown = text === before || (await publish(place));
    return [place.key, isKnown ? text : before] as const;
  });
  told.set(Object.fromEntries((await Promise.all(rows)).filter(([, text]) => text !== '')));
}

let telling = Promise.resolve();

/**
 * Tells the server which places are the player's, and how they are guarded: whoever besieges them must meet the guards.
 * What the server doesn't accept is sent again the next time.
 */
export const tellGarrisons = (): Promise<void> => (telling = telling.then(tellChanges));

/** Asks the server how another player's place is guarded. `owner`: a running request for its owner, awaited too. */
export async function askGarrison(place: KeyedPlace, owner?: Promise<unknown>): Promise<void> {
  const key = poiKey(place);
  const [state] = await Promise.all([placeState(key), owner]);
  if (state?.key !== key || !isOwned(place) || isMine(place)) return;
  setRemote(key, state.guards.active ? state.guards : null);
}
