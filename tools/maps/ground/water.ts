import type { Land } from './land';
import { beside, curve, dot, minus, type Point } from './plane';

interface River {
  name: string;
  /** Half the width of the water at each corner of its course, in metres. */
  half: (i: number) => number;
  /** Metres from the middle of the river to the path on either dyke. */
  dyke: number;
}

/** A river is drawn in several areas of water, each this many points of its course long. */
const STRETCH = 45;

/** A river in its bed, which ways cross on bridges. Gives the tops of its two dykes. */
export function drawRiver(land: Land, course: readonly Point[], { name, half, dyke }: River): Point[][] {
  const line = curve(course, 30);
  land.gap(line, dyke);
  land.line(line, { waterway: 'river' }, name);
  const [leftBank, rightBank] = [beside(line, half), beside(line, (i) => -half(i))];
  for (let i = 0; i < line.length - 1; i += STRETCH) {
    const outline = [...rightBank.slice(i, i + STRETCH + 1), ...leftBank.slice(i, i + STRETCH + 1).toReversed()];
    land.area(outline, { natural: 'water', water: 'river' }, name);
  }
  return [dyke, -dyke].map((side) => withoutLoops(beside(line, side)));
}

/** In a tight bend the inner path would double back on itself. */
function withoutLoops(line: Point[]): Point[] {
  return line.filter((point, i) => {
    const [before, after] = [line[i - 1], line[i + 1]];
    return !before || !after || dot(minus(after, before), minus(point, before)) > 0;
  });
}
