import { describe, expect, test } from 'vitest';
import { CONFIG } from '../../foundation/config/config';
import { nearestYaw, phoneHeading, turnBeyondSlack, SLACK, Travel, yawFor, type Motion } from './heading';

const deg = (radians?: number) => (radians === undefined ? undefined : Math.round((radians * 1800) / Math.PI) / 10);
const rad = (degrees: number) => (degrees * Math.PI) / 180;

/** The point this many metres east and north of a place in Hungary. */
const at = (east: number, north: number) => ({
  lon: 19 + east / (111_320 * Math.cos(rad(47))),
  lat: 47 + north / 110_540,
});
const STILL: Motion = { heading: null, speed: null };

test.each([
  ['over north instead of round the south', 350, 10, 370],
  ['back over north', 10, 350, -10],
  ['from a yaw that has gone round twice', 725, 90, 810],
])('turns the shorter way: %s', (_, yaw, target, expected) => {
  expect(deg(nearestYaw(rad(yaw), rad(target)))).toBe(expected);
});

test.each([
  ['iOS gives the heading itself', { absolute: false, alpha: 10, webkitCompassHeading: 90 }, 90],
  ['Android counts the other way', { absolute: true, alpha: 90 }, 270],
  ['a relative orientation has no north', { absolute: false, alpha: 90 }, undefined],
  ['a device without the sensor', { absolute: true, alpha: null }, undefined],
])('phone heading: %s', (_, notice, expected) => expect(phoneHeading(notice)).toBe(expected));

test('a phone held sideways to the north shows the east at the top', () => {
  expect(deg(yawFor(0, 90))).toBe(-90);
  expect(deg(yawFor(300, 90))).toBe(-30);
});

test.each([
  ['a phone that lies still and trembles', [0.2, -0.2, 0.1, 0.2, -0.2], 0, 0],
  ['a slow turn, all the way', Array.from({ length: 100 }, (_, i) => (i + 1) / 10), 98, 9.7],
  ['a turn over north', [359, 358], 2, -1.7],
])('the view follows %s', (_, headings, steps, end) => {
  let [held, moved] = [0, 0];
  for (const heading of headings) {
    const way = turnBeyondSlack(held, rad(heading), SLACK.phone);
    if (way !== 0) moved += 1;
    held += way;
  }
  expect([moved, deg(held)]).toEqual([steps, end]);
});

const travel = () => new Travel(CONFIG.view.headingUp);

describe('direction of travel', () => {
  test.each([
    ['the first one that another confirms is taken whole', [90, 90], [undefined, 90]],
    ['later ones little by little', [0, 0, 90, 90, 90], [undefined, 0, undefined, 27, 45.9]],
    ['over north, not through the south', [350, 350, 10], [undefined, 350, 356]],
    ['one that is told now and then', [90, null, null, 90], [undefined, undefined, undefined, 90]],
    ['none of a phone that lies still between houses', [0, 90, 200, 300], [undefined, undefined, undefined, undefined]],
  ])('%s', (_, headings, expected) => {
    const road = travel();
    expect(headings.map((heading) => deg(road.follow({ heading, speed: 1 }, at(0, 0))))).toEqual(expected);
  });

  test('a slow fix counts by the way made, not by its heading', () => {
    const road = travel();
    road.follow(STILL, at(0, 0));
    expect(deg(road.follow({ heading: 90, speed: 0.5 }, at(8.5, 8.5)))).toBeCloseTo(45, 0);
  });

  test.each([
    ['stands still', 0.3, undefined],
    ['doesn’t know its speed', null, 0],
    ['gives -1 as speed', -1, 0],
  ])('a fix far away from a phone that %s', (_, speed, direction) => {
    const road = travel();
    road.follow(STILL, at(0, 0));
    expect(deg(road.follow({ heading: 90, speed }, at(0, 12)))).toBe(direction);
  });

  test('short steps add up', () => {
    const road = travel();
    expect([0, 9, 11].map((north) => deg(road.follow(STILL, at(0, north))))).toEqual([undefined, undefined, 0]);
  });
});
