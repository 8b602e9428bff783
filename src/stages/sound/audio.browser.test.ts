import { beforeAll, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { CONFIG } from '../../foundation/config/config';
import { type AppEvents, announce } from '../../foundation/events';
import { hangAllapot, setEnabled, sfx, start } from './audio';
import { pauseAll } from './music';

const plays = () => hangAllapot().szol;
const mixer = () => hangAllapot().kornyezet;

const tones = vi.spyOn(OscillatorNode.prototype, 'start');

/** Checks the mixer's clock, as the game does every few seconds. */
let look: () => void;

beforeAll(() => {
  CONFIG.audio.dir = '/audio/';
  const every = vi.spyOn(window, 'setInterval').mockReturnValueOnce(0);
  start();
  look = every.mock.lastCall?.[0] as () => void;
  every.mockRestore();
});

test('is silent until the first tap, whose own sound is heard', async () => {
  sfx('countdown');
  expect([tones.mock.calls.length, hangAllapot().feloldva, plays()]).toEqual([0, false, null]);

  const button = document.body.appendChild(document.createElement('button'));
  button.textContent = 'Tap';
  button.addEventListener('pointerdown', (event) => {
    event.stopPropagation();
    sfx('countdown');
  });
  await userEvent.click(button);
  expect([tones.mock.calls.length, plays()]).toEqual([1, 'ambient']);
  await expect.poll(hangAllapot).toMatchObject({ kornyezet: 'running', zeneUt: { ambient: 'webaudio' } });
  await expect.poll(() => hangAllapot().betoltve).toHaveLength(15);
});

type Step = 'locked' | 'free' | AppEvents['kestrine:battle'];

const tell = (step: Step) =>
  typeof step === 'string' ? announce('kestrine:trial', { on: step === 'locked' }) : announce('kestrine:battle', step);

test('music that fails to load is requested again', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const ask = vi.spyOn(window, 'fetch').mockRejectedValueOnce(new TypeError('no network'));
  tell({ on: true });
  await vi.advanceTimersByTimeAsync(4900);
  expect(ask.mock.calls.length).toBe(1);
  await vi.advanceTimersByTimeAsync(100);
  vi.useRealTimers();
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play');
  await expect.poll(() => play.mock.calls.length).toBe(1);
  ask.mockRestore();
  tell({ on: false });
});

test('music that is still on its way to a game isn’t fetched again for the next one', async () => {
  const ask = vi.spyOn(window, 'fetch');
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockClear();
  for (const on of [true, false, true]) tell({ on, music: 'bar' });
  // Once during the touch, and again when the piece has loaded.
  await expect.poll(() => play.mock.calls.length).toBe(2);
  expect(ask.mock.calls.length).toBe(1);
  ask.mockRestore();
  tell({ on: false });
});

test.each<[string, Step[], (string | null)[]]>([
  ['a quiz', ['locked', 'free'], [null, 'ambient']],
  ['a battle', ['locked', { on: true }, { on: false }, 'free'], [null, 'battle', null, 'ambient']],
  [
    'a battle whose place is left',
    ['locked', { on: true }, 'free', { on: false }],
    [null, 'battle', 'battle', 'ambient'],
  ],
  [
    'a game in the tavern',
    ['locked', { on: true, music: 'bar' }, 'free', { on: false }],
    [null, 'bar', 'bar', 'ambient'],
  ],
  ['fishing', [{ on: true, music: 'none' }, { on: false }], [null, 'ambient']],
])('%s chooses the music', (_, steps, music) => {
  const heard = steps.map((step) => {
    tell(step);
    return plays();
  });
  expect(heard).toEqual(music);
});

test('a hidden page is silent and lets the mixer sleep, and plays what is due when it’s back', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play');
  const hidden = vi.spyOn(document, 'hidden', 'get');
  const show = (on: boolean) => {
    hidden.mockReturnValue(!on);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  tell({ on: true });
  play.mockClear();
  tones.mockClear();
  show(false);
  tell({ on: false });
  sfx('countdown');
  await expect.poll(mixer).toBe('suspended');
  expect([play.mock.calls.length, tones.mock.calls.length]).toEqual([0, 0]);
  show(true);
  expect(plays()).toBe('ambient');
  await expect.poll(() => play.mock.calls.length).toBe(1);
  await expect.poll(mixer).toBe('running');
});

test('after a call the first touch brings the music back, though an effect came before', async () => {
  await userEvent.click(document.body);
  pauseAll();
  await expect.poll(mixer).toBe('suspended');
  sfx('countdown');
  await new Promise((over) => setTimeout(over, 100));
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockClear();
  await userEvent.click(document.body);
  expect(play).toHaveBeenCalled();
  await expect.poll(mixer).toBe('running');
});

test('a stalled mixer is suspended and resumed, and drops the effects that it missed', async () => {
  const clock = vi.spyOn(AudioContext.prototype, 'currentTime', 'get').mockReturnValue(7);
  const sleep = vi.spyOn(AudioContext.prototype, 'suspend');
  const wake = vi.spyOn(AudioContext.prototype, 'resume');
  const drop = vi.spyOn(GainNode.prototype, 'disconnect');
  look();
  for (let i = 0; i < 3; i++) sfx('countdown');
  await expect.poll(() => drop.mock.calls.length).toBe(3);
  expect([mixer(), sleep.mock.calls.length]).toEqual(['running', 0]);
  look();
  expect(sleep.mock.invocationCallOrder[0]).toBeLessThan(wake.mock.invocationCallOrder[0] ?? 0);
  await expect.poll(mixer).toBe('running');

  clock.mockRestore();
  for (const spy of [sleep, wake, drop]) spy.mockClear();
  look();
  sfx('countdown');
  await new Promise((over) => setTimeout(over, 600));
  look();
  expect([sleep.mock.calls.length, drop.mock.calls.length]).toEqual([0, 0]);
});

test('settings apply at once', () => {
  setEnabled('battle', false);
  expect(plays()).toBe('ambient');
  tell({ on: true });
  expect(plays()).toBeNull();
  setEnabled('battle', true);
  expect(plays()).toBe('battle');
  expect(localStorage.getItem('kestrine.audio')).toBe('{"music":true,"battle":true,"sfx":true}');
});

test('when no music follows, the last one runs on unheard until the victory’s sound is over', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play');
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause');
  const rests = () => pause.mock.contexts.some((el) => play.mock.contexts.includes(el));
  setEnabled('music', false);
  tell({ on: false });
  play.mockClear();
  tell({ on: true });
  await expect.poll(() => play.mock.calls.length).toBeGreaterThan(0);
  sfx('win');
  tell({ on: false });
  await new Promise((over) => setTimeout(over, 1500));
  expect([rests(), plays()]).toEqual([false, null]);
  await expect.poll(rests).toBe(true);
});

test('with all sound off the mixer sleeps once the last effect has ended, and the first switch wakes it', async () => {
  const channels = ['music', 'battle', 'sfx'] as const;
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  for (const channel of channels) setEnabled(channel, false);
  vi.advanceTimersByTime(4900);
  expect(mixer()).toBe('running');
  vi.advanceTimersByTime(100);
  vi.useRealTimers();
  await expect.poll(mixer).toBe('suspended');
  await userEvent.click(document.body);
  tell({ on: true });
  expect(mixer()).toBe('suspended');
  setEnabled('sfx', true);
  await expect.poll(mixer).toBe('running');
});
