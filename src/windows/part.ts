import { online } from '../foundation/client/auth';
import { bringCode } from '../foundation/code';
import { spinner } from '../foundation/page/loading';
import { t } from '../foundation/text/strings';
import { reloadAction, techNotice } from './notice/notice';
import './part.css';

/** After this time the player is told that the part can't be loaded. */
const TIMEOUT_MS = 20_000;

/** A part of the game that isn't needed for the map. It is fetched when a player first wants it, or ahead of that. */
export interface LazyPart<Content> {
  /**
   * Calls `run` with the part, at once if it is loaded; else a waiting sign covers the page until it is. `run` is never
   * called if the part can't be loaded, if `signal` aborts first, or if the player is already waiting for a part.
   */
  open: (run: (content: Content) => void, signal?: AbortSignal) => void;
}

const fetchers: (() => Promise<unknown>)[] = [];
/** Lies over the page while the player waits, so that nothing else is begun meanwhile. */
let veil: HTMLElement | undefined;

export function lazyPart<Content>(bring: () => Promise<Content>): LazyPart<Content> {
  let loaded: { content: Content } | undefined;
  const load = async () => (loaded ??= { content: await bringCode(bring) });
  fetchers.push(load);

  async function wait(run: (content: Content) => void, signal?: AbortSignal): Promise<void> {
    if (veil) return;
    veil = spinner();
    veil.id = 'part-busy';
    document.body.append(veil);
    const part = await Promise.race([load(), tooLong()]).catch(console.warn);
    veil.remove();
    veil = undefined;
    if (signal?.aborted) return;
    if (part) run(part.content);
    // Without a network, a reload may fail too.
    else techNotice(t('part.missingTitle'), [t('part.missing')], online() ? reloadAction() : undefined);
  }

  return { open: (run, signal) => (loaded ? run(loaded.content) : void wait(run, signal)) };
}

const tooLong = () => new Promise<undefined>((resolve) => setTimeout(resolve, TIMEOUT_MS));

/** Loads the missing parts one after another. `turn` starts each of them, and may give up on one that never comes. */
export async function fetchParts(turn = (load: () => Promise<unknown>) => load()): Promise<void> {
  for (const load of fetchers) await turn(load);
}
