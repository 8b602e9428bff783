import { rezgo, type VibrationDriver } from '../../platform/platform';
import { CONFIG } from '../config/config';
import { storedRecord } from '../stored';

const stored = storedRecord<'be' | 'ki'>({
  name: 'haptics',
  read: (value) => (value === 'ki' ? 'ki' : 'be'),
  text: true,
});

let on = stored.get() !== 'ki';

const { dobbanas, hosszu } = CONFIG.haptics;
const [BEAT = 0, PAUSE = 0, SOFT_BEAT = 0] = dobbanas.length === 3 ? dobbanas : [16, 320, 10];

function heartbeat(driver: VibrationDriver): void {
  // The browser plays both beats as one pattern, since a timer of the page may fire much too late.
  if (!driver.nativ) {
    driver.minta([BEAT, PAUSE, SOFT_BEAT]);
    return;
  }
  driver.impact('dobbanas');
  setTimeout(() => driver.impact('dobbanasHalk'), BEAT + PAUSE);
}

const ESEMENYEK = {
  visszaszamlalas: (driver) => driver.impact('konnyu'),
  rajta: (driver) => driver.impact('kozepes'),
  talalat: (driver) => driver.impact('konnyu'),
  kritikus: (driver) => driver.impact('eros'),
  sebzes: (driver, ero) => driver.impact(ero >= 0.7 ? 'eros' : 'kozepes'),
  rang: (driver) => driver.minta(hosszu.gyozelem),
  gyozelem: (driver) => driver.minta(hosszu.gyozelem),
  vereseg: (driver) => driver.minta(hosszu.vereseg),
  reccsenes: (driver) => driver.minta(hosszu.reccsenes),
  kidoles: (driver) => driver.minta(hosszu.kidoles),
  jutalom: (driver) => driver.ertesites('siker'),
  figyelem: (driver) => driver.ertesites('figyelem'),
  szivdobbanas: heartbeat,
} satisfies Record<string, (driver: VibrationDriver, ero: number) => void>;

export type HapticEvent = keyof typeof ESEMENYEK;

let made: VibrationDriver | null | undefined;

function driver(): VibrationDriver | null {
  if (made === undefined) made = CONFIG.haptics.enabled ? rezgo(CONFIG.haptics.web) : null;
  return made;
}

/** Vibrates for an event of the game. `ero`, from 0 to 1, is the severity of the damage (`sebzes`). */
export function rezeg(esemeny: HapticEvent, ero = 0): void {
  const device = on ? driver() : null;
  if (device) ESEMENYEK[esemeny]?.(device, ero);
}

/** Whether this device can vibrate at all. */
export const elerheto = (): boolean => driver() !== null;

/** Whether the player left vibration on. */
export const bekapcsolva = (): boolean => on;

export function allit(v: boolean): boolean {
  on = v;
  stored.set(on ? 'be' : 'ki');
  return on;
}
