import { expect, test } from 'vitest';
import { overcastGrade } from './sky';

test.each([
  ['rain under a closed sky', { rain: 0.3, cloudCover: 1 }, 1],
  ['rain alone', { rain: 0.3 }, 0.3],
  ['half a sky of clouds', { cloudCover: 0.5 }, 0],
  ['four fifths of clouds', { cloudCover: 0.8 }, 0.5],
  ['fog', { fog: true }, 0],
])('the grey of the sky in %s', (_, weather, grade) => expect(overcastGrade(weather)).toBeCloseTo(grade));
