import { afterEach, expect, test, vi } from 'vitest';
import { announce, listen } from '../../foundation/events';
import { poiKey } from '../../game/chronicle/key';
import { doors } from '../../windows/doors';
import { spot } from '../testing';
import type { TreasurePlace } from '../types';
import { closePoiPopup, screenLocked, showPoiPopup, updatePoiPopup } from './card';
import { registerFront, type CardContext, type CardScreen } from './screen';

const chest: TreasurePlace = { ...spot, type: 'treasure', key: 'chest', coins: 12 };

let shown: CardContext;
const noted: string[] = [];
const screen = (title: string): CardScreen => ({
  title,
  render(host, card) {
    shown = card;
    host.textContent = title;
    noted.push(title);
    card.run.signal.addEventListener('abort', () => noted.push(`${title} ends`));
  },
});

registerFront('treasure', () => screen('front'));
listen('kestrine:trial', ({ on }) => noted.push(`trial ${on}`));

const text = () => document.getElementById('poi-screen')?.textContent;

afterEach(() => {
  closePoiPopup();
  noted.length = 0;
});

test('each screen is drawn once for each time that it shows, and ends when another does', () => {
  showPoiPopup(chest);
  shown.push(screen('list'));
  shown.push(screen('trial'));
  shown.pop();
  expect(text()).toBe('list');
  shown.push(screen('mission'), true);
  document.getElementById('poi-back')?.click();
  expect(noted.filter((note) => !note.endsWith('ends'))).toEqual([
    'front',
    'list',
    'trial',
    'list',
    'mission',
    'front',
  ]);
  expect(noted.filter((note) => note.endsWith('ends'))).toHaveLength(5);
});

test('a card that opened before its content had come fills itself', () => {
  showPoiPopup({ ...spot, type: 'well', key: 'well', cat: 'poi/well', kesz: false });
  updatePoiPopup();
  expect(text()).toBe('');
  registerFront('well', () => screen('water'));
  updatePoiPopup();
  updatePoiPopup();
  expect([text(), noted]).toEqual(['water', ['water']]);
});

test('back from the trial that won the place shows the screen for own places', () => {
  showPoiPopup(chest);
  shown.push({ ...screen('trials'), onceWon: () => screen('guards') });
  shown.push(screen('trial'));
  announce('kestrine:claim', { key: poiKey(chest), owner: 'Ilka', type: 'castle', name: '', at: 1 });
  shown.pop();
  expect(text()).toBe('guards');
});

const run = (work: (card: CardContext) => void) => {
  showPoiPopup(chest);
  shown.push(screen('trial'));
  shown.run.lock('trial');
  work(shown);
};

test.each([
  ['closed by the game', closePoiPopup],
  ['replaced by another place', () => showPoiPopup({ ...chest, key: 'other' })],
])('a running trial that is %s leaves nothing behind, and its result is told once', (_, leave) => {
  const stage = { update: vi.fn(), dispose: vi.fn() };
  const result = vi.fn();
  const late = vi.fn();
  run((card) => {
    card.run.play('battle');
    card.run.stage(() => stage);
    card.run.after(0, late);
  });
  const trial = shown.run;
  const tell = trial.guarantee(result);
  expect(screenLocked() && doors.placeCard?.locked()).toBe(true);
  document.getElementById('poi-popup')?.click();
  expect(trial.over).toBe(false);
  leave();
  trial.end();
  tell();
  expect([result.mock.calls.length, stage.dispose.mock.calls.length, screenLocked()]).toEqual([1, 1, false]);
  expect(document.querySelector('#poi-popup.filled')).toBeNull();
  expect(noted).toContain('trial false');
  // Code of the closed trial that still runs can't lock the next card.
  trial.lock();
  expect(screenLocked()).toBe(false);
  return new Promise<void>((done) => {
    setTimeout(() => {
      expect(late).not.toHaveBeenCalled();
      done();
    }, 20);
  });
});
