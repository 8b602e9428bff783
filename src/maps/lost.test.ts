import { expect, test, vi } from 'vitest';

const device = vi.hoisted(() => ({
  maps: [] as { code: string; country: string }[],
  readable: [] as string[],
  offered: [] as string[],
}));

vi.mock('./updates', () => ({ jatekosTerkepe: () => 'hu' }));
vi.mock('./offer', () => ({ isOfferLoading: () => false, showOffer: (code: string) => device.offered.push(code) }));
vi.mock('./openmaps', () => ({
  maps: () => device.maps,
  adoptMaps: (maps: typeof device.maps) => void (device.maps = maps),
  mapClient: {
    open: async () => {
      if (device.readable.length === 0) throw new Error('none opens');
      return { maps: device.readable.map((code) => ({ code })) };
    },
    close: () => Promise.resolve(true),
  },
}));

const { mendMaps } = await import('./lost');

test.each([
  ['all are well', ['at', 'hu'], ['at', 'hu'], [], ['at', 'hu']],
  ['the player’s own is lost, and stays open', ['at', 'hu'], ['at'], ['hu'], ['at', 'hu']],
  ['another is lost', ['at', 'hu'], ['hu'], [], ['hu']],
  ['all are lost', ['at', 'hu'], [], ['hu'], ['hu']],
  ['a new download has taken the place of an older version’s map', ['hu', 'legacy'], ['hu'], [], ['hu']],
])('checked maps: %s', async (_, open, readable, offered, kept) => {
  const maps = open.map((code) => ({ code, country: code === 'legacy' ? 'hu' : code }));
  Object.assign(device, { maps, readable, offered: [] });
  expect(await mendMaps()).toBe(readable.length < open.length);
  expect(device.offered).toEqual(offered);
  expect(device.maps.map(({ code }) => code)).toEqual(kept);
});
