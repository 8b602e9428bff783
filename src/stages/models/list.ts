import { receive } from '../../foundation/receive';
import { asCounts } from '../../foundation/stored';

const MANIFEST = 'data/models.json';

let sizes: Promise<Record<string, number>> | undefined;

async function fetchSizes(): Promise<Record<string, number>> {
  try {
    const answer = await receive(MANIFEST, { cache: 'no-cache' });
    return answer.ok ? asCounts(await answer.json()) : {};
  } catch {
    return {};
  }
}

/** The newest models: the size in bytes by file name. Stays empty for the whole run if the list can't be loaded. */
export const modelList = (): Promise<Record<string, number>> => (sizes ??= fetchSizes());
