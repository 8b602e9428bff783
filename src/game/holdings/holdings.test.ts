import { afterEach, expect, test, vi } from 'vitest';
import { fakeServer } from '../../foundation/testing/fakeserver';
import { conquer, mill, MILL, startChronicle } from '../chronicle/testing';

afterEach(() => void vi.unstubAllGlobals());

const NOW = Date.parse('2026-03-07T10:00:00Z');

async function start() {
  const device = await startChronicle();
  const network = { down: false };
  const sent = fakeServer(() => (network.down ? null : [200, {}]));
  const { followPlaces } = await import('./holdings');
  const { announce } = await import('../../foundation/events');
  const inbox = await import('../inbox/messages');
  followPlaces();
  const paths = () => sent.map(({ url }) => new URL(url).pathname);
  return { ...device, announce, inbox, network, sent, paths };
}

test.each([
  ['penalty', 'msg.lostPenalty', 'bad'],
  ['death', 'msg.lostDeath', 'bad'],
  ['vanished', 'msg.vanished', ''],
] as const)('a place won, and lost by %s, is told to the player and the server', async (reason, key, kind) => {
  const device = await start();
  const { chronicle, inbox, placeops, paths, sent } = device;
  conquer(device, mill, NOW);
  await placeops.flush();
  chronicle.releasePlace(MILL, reason, NOW + 9000);
  await placeops.flush();
  expect(paths()).toEqual(['/places/claim', '/places/release']);
  // The release carries the device's time of the loss, which lies after the claim even when the clock is slow.
  expect(sent.at(-1)?.body).toMatchObject({ released_at: new Date(NOW + 9000).toISOString() });
  const messages = inbox.list().map((row) => [row.key, row.kind, row.params.place]);
  expect(messages).toEqual(
    expect.arrayContaining([
      ['msg.claimed', 'good', 'Old Mill'],
      [key, kind, 'Old Mill'],
    ]),
  );
});

test('only the siege of a rival’s place is published', async () => {
  const { announce, sent } = await start();
  const place = { key: MILL, ...mill };
  const won = {
    key: MILL,
    kind: 'quiz' as const,
    owner: 'Bors',
    mine: false,
    claimed: false,
    firstOfType: false,
    place,
  };
  announce('kestrine:won', { ...won, owner: null });
  announce('kestrine:won', { ...won, mine: true });
  announce('kestrine:won', { ...won, claimed: true });
  announce('kestrine:won', { ...won, kind: 'riddle' });
  await expect.poll(() => sent).not.toEqual([]);
  expect(sent.map(({ body }) => body)).toMatchObject([{ key: MILL, kind: 'riddle' }]);
});

test('a queued claim is sent once back online', async () => {
  const { network, paths, placeops } = await start();
  network.down = true;
  placeops.claim({ key: MILL });
  await placeops.flush();
  network.down = false;
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => paths().filter((path) => path === '/places/claim')).toHaveLength(2);
});
