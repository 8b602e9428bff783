import { hangGesztusNelkul } from '../../platform/platform';
import { listen } from '../../foundation/events';
import { CONFIG } from '../../foundation/config/config';
import type { StageMusic } from '../modes';
import { currentMixer, suspend, unlock } from './mixer';
import { playWanted, musicState, isPlaying, music, pauseAll, type Track } from './music';
import { recordingState, loadSfx } from './recordings';
import { anyEnabled, type Channel, store } from './switches';

export { sfx, sfxHurok, type SoundLoop } from './effects';
export type { Effect } from './recipes';
export { type Channel, enabled } from './switches';

const GESZTUSOK = ['pointerdown', 'pointerup', 'touchstart', 'touchend', 'click', 'keydown'];

const STAGE_TRACKS: Record<StageMusic, Track | null> = { battle: 'battle', bar: 'bar', none: null };

/** Longer than any effect or fade. */
const LAST_SOUND_MS = 5000;

/** The time between two checks of the mixer's clock: longer than a headset needs to start. */
const CHECK_MS = 5000;

/** Whether the music has played. From then on, taps don't restart music that the player has stopped with a headset. */
let hasPlayed = false;

function wake(): void {
  const mixer = anyEnabled() ? unlock() : null;
  if (mixer) void loadSfx(mixer.context);
  playWanted();
}

/** Browsers allow sound only after a gesture, and not every gesture counts; phones also suspend the sound later. */
function onGesture(): void {
  const sounds = currentMixer()?.context.state === 'running';
  hasPlayed ||= sounds && isPlaying();
  if (!hasPlayed || !sounds) wake();
}

/** Suspends the sound, then plays what is due: nothing else wakes a mixer that lost its device but seems to run. */
function restart(): void {
  pauseAll();
  playWanted();
}

/** Starts the game's sound, with music that follows what the player does. Called once in a run. */
export function start(): void {
  if (!CONFIG.audio.enabled) return;
  // Runs before the buttons' own listeners, so that even the first tap makes its sound.
  for (const gesture of GESZTUSOK) window.addEventListener(gesture, onGesture, { capture: true, passive: true });

  let stage: StageMusic | undefined;
  let trial = false;
  const choose = () => music(stage ? STAGE_TRACKS[stage] : trial ? null : 'ambient');
  listen('kestrine:battle', ({ on, music = 'battle' }) => {
    stage = on ? music : undefined;
    choose();
  });
  listen('kestrine:trial', ({ on }) => {
    trial = on;
    choose();
  });
  document.addEventListener('visibilitychange', restart);
  let clock: number | undefined;
  setInterval(() => {
    const now = currentMixer()?.context.currentTime;
    if (now !== undefined && now === clock) restart();
    clock = now;
  }, CHECK_MS);
  choose();
  if (hangGesztusNelkul) wake();
}

/** Music fades at once; an effect that already sounds ends by itself. */
export function setEnabled(kind: Channel, value: boolean): void {
  store(kind, value);
  wake();
  setTimeout(() => anyEnabled() || suspend(), LAST_SOUND_MS);
}

/** For a developer's console. */
export function hangAllapot() {
  const mixer = currentMixer();
  return {
    kornyezet: mixer?.context.state ?? 'nincs',
    feloldva: mixer !== undefined,
    /** 1 is full, less makes room for an effect. */
    zeneSin: mixer ? Math.round(mixer.musicBus.gain.value * 100) / 100 : null,
    ...musicState(),
    ...recordingState(),
  };
}
