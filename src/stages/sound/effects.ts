import { CONFIG } from '../../foundation/config/config';
import { duck, glide, type Mixer, currentMixer } from './mixer';
import { type Effect, layersOf, SYNTH, SYNTH_LEN } from './recipes';
import { recording } from './recordings';
import { enabled } from './switches';
import { play } from './synth';

/** A sound that goes on until it is stopped. */
export interface SoundLoop {
  stop: () => void;
}

type LoopName = keyof typeof CONFIG.audio.sfx.loops;

const FADE_IN = 0.06;
const FADE_OUT = 0.12;
const LATE_MS = 500;

/** The mixer for effects; undefined while the player has switched them off or is away, and before `unlock`. */
function effectsMixer(): Mixer | undefined {
  const mixer = currentMixer();
  return mixer && enabled('sfx') && !document.hidden ? mixer : undefined;
}

/** Plays an effect's recording and returns its length in seconds; undefined if there is no recording yet. */
function playRecording({ context }: Mixer, out: GainNode, name: Effect, variant: number): number | undefined {
  const clips = CONFIG.audio.sfx.clips[name];
  const buffer = recording(context, name, clips ? 0 : variant);
  if (!buffer) return undefined;
  const [start, end, factor = 1] = clips?.[variant % clips.length] ?? [0, buffer.duration];
  out.gain.value *= (CONFIG.audio.sfx.gain[name] ?? 1) * factor;
  const source = new AudioBufferSourceNode(context, { buffer });
  source.connect(out);
  source.start(0, start, end - start);
  return end - start;
}

/** Plays an effect; `variant` chooses among its forms. Browsers stay silent until the player's first tap. */
export function sfx(name: Effect, variant = 0): void {
  const mixer = effectsMixer();
  if (!mixer) return;
  const { context, sfxBus } = mixer;
  const out = new GainNode(context, { gain: CONFIG.audio.sfx.volume });
  out.connect(sfxBus);
  const asked = context.currentTime;
  // A sleeping device would later play all missed sounds at once, so they are dropped, except that of the first tap.
  if (asked) setTimeout(() => context.currentTime === asked && out.disconnect(), LATE_MS);
  let seconds = playRecording(mixer, out, name, variant);
  if (seconds === undefined) {
    play(context, out, layersOf(SYNTH[name], variant));
    seconds = SYNTH_LEN[name] ?? 0.3;
  }
  if (CONFIG.audio.sfx.duck.sounds.includes(name)) duck(seconds);
}

/** Starts an effect that goes on until it is stopped; silent while its recording is missing. */
export function sfxHurok(name: LoopName): SoundLoop {
  const mixer = effectsMixer();
  const buffer = mixer && recording(mixer.context, name, 0);
  if (!buffer) return { stop() {} };
  const { context, sfxBus } = mixer;
  const { volume, gain, loops } = CONFIG.audio.sfx;
  const [loopStart, loopEnd] = loops[name];
  const out = new GainNode(context, { gain: 0 });
  glide(out.gain, context, volume * (gain[name] ?? 1), FADE_IN);
  const source = new AudioBufferSourceNode(context, { buffer, loop: true, loopStart, loopEnd });
  source.connect(out).connect(sfxBus);
  source.start(0, loopStart);
  return {
    stop() {
      glide(out.gain, context, 0, FADE_OUT);
      source.stop(context.currentTime + FADE_OUT);
    },
  };
}
