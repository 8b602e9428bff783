import { expect, test } from 'vitest';
import { nextStep, type BootSituation } from './planning';

const RULES = { keepMeters: 80, recalcMeters: 30 };
const boot = { away: 60, wasAway: 60, moved: 50, ofToday: true, crowded: false };
const standing: BootSituation = {
  taken: false,
  unwanted: false,
  busy: false,
  cardOpen: false,
  walking: false,
  sinceAsked: 60_000,
};
const walking = { walking: true };
const far = { ...boot, away: 200, wasAway: 190 };

test.each<[string, Partial<BootSituation>, string]>([
  ['who stands gets a boot', {}, 'plan'],
  ['not while one is looked for', { busy: true }, 'keep'],
  ['a failed search is not repeated at once', { sinceAsked: 9999 }, 'keep'],
  ['nobody who walks gets one', walking, 'keep'],
  ['it stays for who is near', { boot }, 'keep'],
  ['it stays for who walks towards it from far away', { ...walking, boot: far }, 'keep'],
  ['it goes when it is left behind', { ...walking, boot: { ...far, away: 206 } }, 'drop'],
  ['who has stopped elsewhere gets another', { boot: far }, 'plan'],
  ['who has hardly moved does not', { boot: { ...far, moved: 29 } }, 'keep'],
  ['it makes room for a place', { boot: { ...boot, crowded: true } }, 'plan'],
  ['yesterday’s is replaced', { boot: { ...boot, ofToday: false } }, 'plan'],
  ['it never moves under its open card', { cardOpen: true, boot: { ...far, crowded: true } }, 'keep'],
  ['it goes with the mission', { unwanted: true, cardOpen: true, boot }, 'drop'],
  ['it goes when the tour begins', { taken: true, busy: true, boot }, 'drop'],
])('%s', (_, situation, step) => expect(nextStep({ ...standing, ...situation }, RULES)).toBe(step));
