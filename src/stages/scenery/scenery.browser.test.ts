import { expect, test, vi } from 'vitest';
import { backdropFor } from './backdrop';
import { sceneryUrl } from './pictures';
import { CATEGORIES } from './sceneries';

const daytime = vi.hoisted(() => ({ now: 'night' as 'day' | 'dusk' | 'night' }));
vi.mock('../../map/weather/now', () => ({ daypartNow: () => daytime.now }));

test('a scenery is drawn once for each part of the day', () => {
  daytime.now = 'night';
  const night = backdropFor('nature', 1);
  expect(backdropFor('nature', 1)).toBe(night);
  daytime.now = 'day';
  const day = backdropFor('nature', 1);
  expect(day).not.toBe(night);
  expect(day.clear).not.toBe(night.clear);
});

test.each([
  ['an unknown category is culture', 'sports', 1, 'culture', [1]],
  ['an unknown variant is any of them', 'chase', 7, 'chase', [0, 1, 2, 3, 4]],
  ['a broken variant is any of them', 'faith', 0.5, 'faith', [0, 1, 2]],
])('%s', (_, wanted, variant, category, variants) => {
  const record = backdropFor(wanted, variant);
  expect(record.category).toBe(category);
  expect(variants).toContain(record.variant);
});

test('the painted picture replaces the drawn one, and may need a second try', async () => {
  const isLost = vi.spyOn(HTMLImageElement.prototype, 'decode').mockRejectedValue(new Error('lost'));
  const record = backdropFor('history', 2);
  await expect.poll(() => isLost.mock.calls.length).toBe(1);
  isLost.mockRestore();
  const drawn = record.background;
  const freed = vi.fn();
  drawn.addEventListener('dispose', freed);
  expect(backdropFor('history', 2)).toBe(record);
  await expect.poll(() => record.background.userData).toMatchObject({ festett: true, fokusz: 0.6 });
  expect(freed).toHaveBeenCalledOnce();
});

test('every picture that a scenery asks for is there', async () => {
  const scenes = Object.values(CATEGORIES).flatMap((list) => list.filter((def) => !def.street));
  const urls = scenes.flatMap(({ scene }) =>
    (['day', 'dusk', 'night'] as const).map((part) => sceneryUrl(scene, part)),
  );
  const kinds = await Promise.all(
    [...new Set(urls)].map(async (url) => [url, (await fetch(`/${url}`)).headers.get('content-type')]),
  );
  expect(kinds.filter(([, kind]) => kind !== 'image/webp')).toEqual([]);
});
