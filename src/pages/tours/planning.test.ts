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
  ['no second search at a time', { busy: true }, 'keep'],
  ['a failed search is not repeated at once', { sinceAsked: 9999 }, 'keep'],
  ['no boot while walking', walking, 'keep'],
  ['the boot stays if near', { boot }, 'keep'],
  ['the boot stays if the player comes closer', { ...walking, boot: far }, 'keep'],
  ['the boot goes if left behind', { ...walking, boot: { ...far, away: 206 } }, 'drop'],
  ['a stop elsewhere moves the boot', { boot: far }, 'plan'],
  ['a short walk keeps the boot', { boot: { ...far, moved: 29 } }, 'keep'],
  ['the boot avoids a place', { boot: { ...boot, crowded: true } }, 'plan'],
  ['an old boot is replaced', { boot: { ...boot, ofToday: false } }, 'plan'],
  ['an open card keeps the boot', { cardOpen: true, boot: { ...far, crowded: true } }, 'keep'],
  ['no boot if not needed', { unwanted: true, cardOpen: true, boot }, 'drop'],
  ['no boot during a tour', { taken: true, busy: true, boot }, 'drop'],
])('%s', (_, situation, step) => expect(nextStep({ ...standing, ...situation }, RULES)).toBe(step));
