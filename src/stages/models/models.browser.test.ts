import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { loadModel } from './models';
import { glb } from './testing/glb';

const LOGIN_PAGE = '<!doctype html><title>Sign in to this network</title>';
const offline = () => Promise.reject(new TypeError('no network'));
const gives =
  (body: BodyInit, status = 200) =>
  () =>
    Promise.resolve(new Response(body, { status }));

/** How the game's host answers for a model. */
const host = new Map<string, () => Promise<Response>>();
const asked = vi.fn<(file: string) => void>();
const address = (id: string) => `${CONFIG.enemies.pool.modelDir}${id}.glb`;
const nameOf = async (id: string) => (await loadModel(id))?.scene.name;

async function store(id: string, file: BodyInit): Promise<void> {
  const cache = await caches.open('kestrine-models');
  await cache.put(address(id), new Response(file));
}

async function stored(id: string): Promise<number | undefined> {
  const kept = await caches.match(address(id));
  return (await kept?.arrayBuffer())?.byteLength;
}

// Parsed models stay in memory for the whole run, so each test has enemies of its own.
beforeEach(async () => {
  await caches.delete('kestrine-models');
  asked.mockClear();
  host.set(address('_default'), gives(glb('_default')));
  vi.stubGlobal('fetch', (url: string) => {
    // Every stored copy except the wolf's is outdated.
    if (!url.endsWith('.glb')) return gives(JSON.stringify({ 'wolf.glb': glb('wolf').length, 'bear.glb': 1 }))();
    asked(url);
    return (host.get(url) ?? gives('', 404))();
  });
});

afterAll(() => vi.unstubAllGlobals());

test('a good copy needs no network', async () => {
  await store('wolf', glb('wolf'));
  expect(await nameOf('wolf')).toBe('wolf');
  expect(asked).not.toHaveBeenCalled();
});

test('all who ask at once share one download, which is kept', async () => {
  host.set(address('rat'), gives(glb('rat')));
  const [one, other] = await Promise.all([loadModel('rat'), loadModel('rat')]);
  expect(one?.scene.name).toBe('rat');
  expect(other).toBe(one);
  expect(asked).toHaveBeenCalledTimes(1);
  await expect.poll(() => stored('rat')).toBe(glb('rat').length);
});

test('an outdated model is used until a new one is complete', async () => {
  const { memory } = CONFIG.models;
  CONFIG.models.memory = 0;
  const old = glb('oldBear');
  await store('bear', old);
  for (const answer of [gives(LOGIN_PAGE), gives(glb('bear').slice(0, -4)), gives('', 404), offline]) {
    host.set(address('bear'), answer);
    expect(await nameOf('bear')).toBe('oldBear');
    expect(await stored('bear')).toBe(old.length);
  }
  host.set(address('bear'), gives(glb('bear')));
  expect(await nameOf('bear')).toBe('bear');
  await expect.poll(() => stored('bear')).toBe(glb('bear').length);
  CONFIG.models.memory = memory;
});

test('offline, the default model stands in until the enemy’s own can load', async () => {
  host.set(address('ghost'), offline);
  expect(await nameOf('ghost')).toBe('_default');
  host.set(address('ghost'), gives(glb('ghost')));
  expect(await nameOf('ghost')).toBe('ghost');
});

test('a model that the host lacks is not asked for again at once', async () => {
  expect(await nameOf('orc')).toBe('_default');
  expect(await nameOf('orc')).toBe('_default');
  expect(asked.mock.calls.flat().filter((url) => url === address('orc'))).toHaveLength(1);
});

test('a copy that cannot be read is fetched anew at the next try', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  await store('troll', glb('', '{ no model'));
  host.set(address('troll'), gives(glb('troll')));
  expect(await nameOf('troll')).toBe('_default');
  vi.advanceTimersByTime(CONFIG.models.retryMissMs);
  expect(await nameOf('troll')).toBe('troll');
  vi.useRealTimers();
});
