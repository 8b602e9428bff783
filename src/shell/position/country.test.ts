import { beforeEach, expect, test, vi } from 'vitest';
import { doors } from '../doors';
import { ittOrszag, noteCountry } from './country';

const found = vi.hoisted(() => vi.fn<() => Promise<string | null>>());
vi.mock('../maps/openmaps', () => ({ countryAt: found, rememberCountry: vi.fn() }));

beforeEach(() => void vi.useFakeTimers({ now: 10_000_000 }));

test('looks once a minute, and a crossed border asks for a newer map', async () => {
  const check = vi.spyOn(doors, 'checkMapUpdate').mockReturnValue();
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
