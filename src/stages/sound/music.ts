import { quietly } from '../../platform/platform';
import { CONFIG } from '../../foundation/config/config';
import { receive } from '../../foundation/receive';
import { fontosHatra, glide, currentMixer, resume, suspend } from './mixer';
import { enabled } from './switches';

export type Track = keyof Pick<typeof CONFIG.audio.music, 'ambient' | 'battle' | 'bar'>;

interface MusicTrack {
  el: HTMLAudioElement;
  /** The track's own level in the mixer; without it, the element's volume counts. */
  gain?: GainNode;
  lista: string[];
  /** Index of the piece that plays or is loading. */
  piece: number;
  /** The file that the element holds. */
  file?: string;
  /** A piece is on its way. Another one beside it would only slow both down. */
  isLoading: boolean;
  /** The timer that pauses the element after a fade. */
  stop?: number;
  /** The timer that moves the element's volume step by step. */
  interval?: number;
}

const STEP_MS = 50;
const RETRY_MS = 5000;

const tracks = new Map<Track, MusicTrack>();
/** The track that the game wants, and the one that plays; null is silence. */
let wanted: Track | null = null;
let current: Track | null = null;

const allowedName = (name: Track | null) => (name && enabled(name === 'ambient' ? 'music' : 'battle') ? name : null);

/** Connects a track to the mixer, since some devices ignore an element's volume. */
function routeToMixer(el: HTMLAudioElement): GainNode | undefined {
  const mixer = currentMixer();
  if (!mixer) return undefined;
  const gain = new GainNode(mixer.context, { gain: 0 });
  new MediaElementAudioSourceNode(mixer.context, { mediaElement: el }).connect(gain).connect(mixer.musicBus);
  return gain;
}

function makeTrack(name: Track): MusicTrack {
  const lista = [CONFIG.audio.music[name]].flat();
  const el = new Audio();
  el.preload = 'none';
  el.loop = lista.length === 1;
  const gain = routeToMixer(el);
  if (!gain) el.volume = 0;
  const track: MusicTrack = { el, gain, lista, piece: Math.floor(Math.random() * lista.length), isLoading: false };
  el.addEventListener('ended', () => isCurrent(track) && void playNext(track));
  // Some phones only play an element that was first started during a touch, and the music hasn't loaded by then.
  quietly(() => el.play());
  return track;
}

/** Fetches a piece whole: the offline worker keeps no partial files, and a dead spot can't interrupt the music. */
async function fetchPiece(file: string): Promise<Blob | undefined> {
  try {
    const answer = await receive(CONFIG.audio.dir + file, { priority: 'low' });
    if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
    // iPhones go by the MIME type, which the installed app doesn't give for its own sounds.
    return new Blob([await answer.blob()], { type: 'audio/mpeg' });
  } catch (error) {
    console.info('zene: nem tölthető be —', file, `(${String(error)})`);
    return undefined;
  }
}

const isCurrent = (track: MusicTrack): boolean => current !== null && tracks.get(current) === track;

/** Starts the next piece from its beginning, as soon as it has loaded. */
async function playNext(track: MusicTrack): Promise<void> {
  const { el, lista } = track;
  if (track.isLoading) return;
  track.piece = (track.piece + 1) % lista.length;
  const file = lista[track.piece] ?? '';
  if (file === track.file) el.currentTime = 0;
  else {
    track.isLoading = true;
    const piece = await fetchPiece(file);
    if (!piece) await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    track.isLoading = false;
    if (!piece) {
      if (isCurrent(track)) void playNext(track);
      return;
    }
    URL.revokeObjectURL(el.src);
    el.src = URL.createObjectURL(piece);
    track.file = file;
  }
  // By now the game may want other music, or the page may be hidden.
  if (isCurrent(track) && !document.hidden) quietly(() => el.play());
}

function fadeTo(track: MusicTrack, to: number): void {
  const { el, gain } = track;
  const { fadeMs } = CONFIG.audio.music;
  clearTimeout(track.stop);
  clearInterval(track.interval);
  if (gain) {
    glide(gain.gain, gain.context, to, fadeMs / 1000);
    return;
  }
  const from = el.volume;
  const steps = Math.max(1, Math.round(fadeMs / STEP_MS));
  let step = 0;
  track.interval = window.setInterval(() => {
    step += 1;
    el.volume = from + ((to - from) * step) / steps;
    if (step === steps) clearInterval(track.interval);
  }, STEP_MS);
}

/** Fades the track out and then pauses it, but not before `holdMs` have passed. */
function fadeOut(track: MusicTrack, holdMs: number): void {
  fadeTo(track, 0);
  const pause = () => track.el.pause();
  track.stop = window.setTimeout(pause, Math.max(CONFIG.audio.music.fadeMs, holdMs) + 30);
}

function begin(name: Track): void {
  const track = tracks.get(name) ?? makeTrack(name);
  tracks.set(name, track);
  void playNext(track);
  fadeTo(track, CONFIG.audio.music.volume);
}

/** The element of what should be heard now. */
const playing = () => current && tracks.get(current)?.el;

/** Plays what is wanted, as far as the player's switches, the device and the page let it. */
export function playWanted(): void {
  if (currentMixer() === undefined || document.hidden) return;
  resume();
  const next = allowedName(wanted);
  if (next === current) {
    const el = playing();
    if (el?.paused) quietly(() => el.play());
    return;
  }
  const last = current && tracks.get(current);
  // Some devices change how they sound when the last music ends, and would cut off a victory's sound.
  const rings = next ? 0 : fontosHatra();
  if (last) fadeOut(last, rings && rings + 250);
  current = next;
  if (next) begin(next);
}

/** Sets the track that should play; null for silence. */
export function music(name: Track | null): void {
  wanted = name;
  playWanted();
}

/** Pauses the music and puts the mixer to sleep. */
export function pauseAll(): void {
  for (const { el } of tracks.values()) el.pause();
  suspend();
}

/** Whether the music that should be heard plays; also true while there should be none. */
export function isPlaying(): boolean {
  const el = playing();
  return !el || (el.src !== '' && !el.paused);
}

/** Which track plays, and whether each one sounds through the mixer or through its own element. */
export const musicState = () => ({
  szol: current,
  zeneUt: Object.fromEntries([...tracks].map(([name, { gain }]) => [name, gain ? 'webaudio' : 'elem'])),
});
