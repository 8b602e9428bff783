import { afterEach, beforeEach, expect, test, vi } from 'vitest';

function store(values: Record<string, string> = {}) {
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => values[key] ?? null,
    setItem: (key: string, value: string) => void (values[key] = value),
  });
  return values;
}

beforeEach(() => void vi.resetModules());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['a'.repeat(64), true],
  ['abc_-123', true],
  ['short12', false],
  ['has.a.dot', false],
  ['has a blank', false],
])('the stored identifier "%s" stays: %s', async (stored, stays) => {
  const values = store({ 'kestrine.device': stored });
  const { deviceId } = await import('./device');
  expect(deviceId()).toMatch(stays ? stored : /^d[0-9a-f]{32}$/);
  expect(values['kestrine.device']).toBe(deviceId());
});

test('without a store the identifier lasts for the run', async () => {
  const { deviceId } = await import('./device');
  expect(deviceId()).toBe(deviceId());
});

test.each([
  [undefined, true, false],
  ['maybe', true, false],
  ['be', true, true],
  ['ki', false, false],
  [undefined, false, true],
])('effects stored as %s, less motion %s: on %s', async (stored, lessMotion, on) => {
  store(stored ? { 'kestrine.effects': stored } : {});
  vi.stubGlobal('matchMedia', () => ({ matches: lessMotion }));
  const effects = await import('./effects');
  expect(effects.bekapcsolva()).toBe(on);
});

test('every choice of effects is stored and told', async () => {
  const values = store();
  const page = new EventTarget();
  const told: unknown[] = [];
  page.addEventListener('kestrine:effects', (event) => told.push((event as CustomEvent).detail));
  vi.stubGlobal('window', page);
  const { allit, valasztott } = await import('./effects');
  expect([valasztott(), allit(true), allit(true), valasztott()]).toEqual([false, true, true, true]);
  expect(told).toEqual([{ on: true }, { on: true }]);
  expect(values['kestrine.effects']).toBe('be');
});

test('the browser vibrates in the pattern of each event, unless switched off', async () => {
  const values = store();
  const vibrate = vi.fn<(pattern: VibratePattern) => boolean>();
  vi.stubGlobal('navigator', { vibrate, maxTouchPoints: 5 });
  const { allit, elerheto, rezeg } = await import('./haptics');
  expect(elerheto()).toBe(true);
  rezeg('sebzes', 0.7);
  rezeg('sebzes', 0.69);
  rezeg('sebzes');
  rezeg('szivdobbanas');
  allit(false);
  rezeg('jutalom');
  expect(vibrate.mock.calls).toEqual([[60], [35], [35], [[16, 320, 10]]]);

  vi.resetModules();
  expect(values['kestrine.haptics']).toBe('ki');
  expect((await import('./haptics')).bekapcsolva()).toBe(false);
});

test('a heartbeat is two vibrations', async () => {
  vi.useFakeTimers();
  const impact = vi.fn<(options: object) => void>();
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true, Plugins: { Haptics: { impact } } });
  const { rezeg } = await import('./haptics');
  rezeg('szivdobbanas');
  vi.advanceTimersByTime(335);
  expect(impact).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(1);
  expect(impact).toHaveBeenCalledTimes(2);
});
