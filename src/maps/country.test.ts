import { beforeEach, expect, test, vi } from 'vitest';
import { noteCountry } from './country';
import { ittOrszag } from './here';

const found = vi.hoisted(() => vi.fn<() => Promise<string | null>>());
const check = vi.hoisted(() => vi.fn<() => Promise<void>>());
vi.mock('./openmaps', () => ({ countryAt: found, rememberCountry: vi.fn() }));
vi.mock('./updates', () => ({ checkMapUpdate: check }));

beforeEach(() => void vi.useFakeTimers({ now: 10_000_000 }));

test('a new country triggers a map check, at most once a minute', async () => {
  const steps = [
    { after: 0, code: 'hu', looks: 1, checks: 0 },
    { after: 30, code: 'at', looks: 1, checks: 0 },
    { after: 31, code: 'at', looks: 2, checks: 1 },
    { after: 61, code: null, looks: 3, checks: 1 },
  ];
  for (const [i, { after, code, looks, checks }] of steps.entries()) {
    vi.advanceTimersByTime(after * 1000);
    found.mockResolvedValue(code);
    await noteCountry({ lon: 16.5, lat: 47.7 }, i === 0);
    expect([found.mock.calls.length, check.mock.calls.length]).toEqual([looks, checks]);
  }
  expect(ittOrszag()).toBe('at');
});
