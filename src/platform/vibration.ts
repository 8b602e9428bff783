import { type HapticsPlugin, quietly } from './bridge';

export type ImpactStrength = 'konnyu' | 'kozepes' | 'eros' | 'dobbanas' | 'dobbanasHalk';
export type FeedbackKind = 'siker' | 'figyelem' | 'hiba';

/** Vibration is decoration: no call of a driver ever fails. */
export interface VibrationDriver {
  /** True for the phone's own haptics, false for the browser's vibration. */
  nativ: boolean;
  impact(ero: ImpactStrength): void;
  ertesites(tipus: FeedbackKind): void;
  /** A rhythm in milliseconds: vibrate, pause, vibrate, … */
  minta(lepesek: readonly number[]): void;
}

/** Vibration patterns for the browser, by the name of a strength or of a kind of feedback. */
export type Patterns = Readonly<Record<string, VibratePattern>>;

const NAT_ERO = {
  konnyu: 'LIGHT',
  kozepes: 'MEDIUM',
  eros: 'HEAVY',
  dobbanas: 'LIGHT',
  dobbanasHalk: 'LIGHT',
} as const satisfies Record<ImpactStrength, string>;

const NAT_TIPUS = { siker: 'SUCCESS', figyelem: 'WARNING', hiba: 'ERROR' } as const satisfies Record<
  FeedbackKind,
  string
>;

export function natHaptika(H: HapticsPlugin): VibrationDriver {
  let rhythm: ReturnType<typeof setTimeout>[] = [];
  return {
    nativ: true,
    impact: (ero) => quietly(() => H.impact({ style: NAT_ERO[ero] })),
    ertesites: (tipus) => quietly(() => H.notification({ type: NAT_TIPUS[tipus] })),
    minta(lepesek) {
      rhythm.forEach(clearTimeout);
      rhythm = [];
      let at = 0;
      for (const [i, step] of lepesek.entries()) {
        const duration = Math.max(0, step || 0);
        const vibrate = () => quietly(() => H.vibrate({ duration }));
        if (i % 2 === 0 && duration > 0) {
          if (at === 0) vibrate();
          else rhythm.push(setTimeout(vibrate, at));
        }
        at += duration;
      }
    },
  };
}

/** The browser's vibration; null on a device without touch, since a desktop has nothing to vibrate. */
export function webVibration(patterns: Patterns): VibrationDriver | null {
  const device = globalThis.navigator;
  if (!device?.vibrate || !device.maxTouchPoints) return null;

  function play(pattern?: VibratePattern): void {
    // Before the first tap the browser would ignore the call and log a warning.
    if (pattern === undefined || (device.userActivation && !device.userActivation.hasBeenActive)) return;
    quietly(() => device.vibrate(pattern));
  }
  return {
    nativ: false,
    impact: (ero) => play(patterns[ero] ?? patterns.kozepes),
    ertesites: (tipus) => play(patterns[tipus] ?? patterns.siker),
    minta: (lepesek) => play(lepesek.length > 0 ? [...lepesek] : undefined),
  };
}
