/*
 * Draws the special blocks of a town, such as parks, churchyards, lakes, a castle hill and a
 * station. Most exported functions take names and sizes first and return a function of a block and
 * the land, which then adds areas, ways and spots to that land; `playingField` is such a function
 * itself, and `stationStreet` just returns points. Round shapes come from `roundOutline`, which
 * measures the block in sixteen directions, and parks and lakes share the walk built on it.
 * Nothing is kept here between calls.
 */
import type { FeatureTags } from '../country';
import { Yard, placed, ranks, rectangle } from './houses';
import type { Block, Land } from '../ground/land';
import {
  angleOf,
  at,
  beside,
  between,
  curve,
  distance,
  distanceTo,
  dot,
  frameOf,
  left,
  meeting,
  minus,
  nearestOn,
  plus,
  sides,
  times,
  toward,
  unit,
  type Point,
} from '../ground/plane';

/** The ground plan of a church, `size` metres long: the choir lies in the direction `turn`, the tower opposite. */
function church(middle: Point, turn: number, size: number): Point[] {
  // Each pair is a share of `size`, first along the church and then across it. With a size of 50
  // the tower is 7 m long and 9 m wide, the nave 17 m wide, and the whole church 49 m long.
  const plan = [
    [-0.5, -0.09],
    [-0.36, -0.09],
    [-0.36, -0.17],
    [0.2, -0.17],
    [0.2, -0.12],
    [0.38, -0.12],
    [0.48, -0.05],
    [0.48, 0.05],
    [0.38, 0.12],
    [0.2, 0.12],
    [0.2, 0.17],
    [-0.36, 0.17],
    [-0.36, 0.09],
    [-0.5, 0.09],
  ] as const;
  return placed(
    middle,
    toward(turn),
    plan.map(([u, v]) => [u * size, v * size]),
  );
}

/** Where a line from the block's middle in this direction first meets the block's edge. */
function edgeToward({ outline, middle }: Block, angle: number): Point {
  // The far point lies 2000 m out, and each meeting is a share of that line, so the smallest share
  // is the nearest edge: 0.05 means 100 m. Sides that are not met count as 1, and if none is met
  // the far point itself comes back.
  const far = plus(middle, toward(angle, 2000));
  return between(middle, far, Math.min(1, ...sides(outline, true).map((side) => meeting([middle, far], side) ?? 1)));
}

/** A round outline that reaches the given share of the way to the land's edges. */
function roundOutline(block: Block, share: number): Point[] {
  const { middle } = block;
  const angles = Array.from({ length: 16 }, (_, i) => (i * Math.PI) / 8);
  const reaches = angles.map((angle) => distance(middle, edgeToward(block, angle)));
  const least = Math.min(...reaches);
  const corners = angles.map((angle, i) => {
    // Both neighbours wrap around, so the first and the last direction smooth each other too.
    const near = [reaches.at(i - 1), reaches[i], reaches[(i + 1) % 16]].map((reach) => reach ?? least);
    const mean = near.reduce((sum, reach) => sum + reach, 0) / near.length;
    // Three limits keep long corners of the block from pulling the outline into spikes. With
    // reaches of 100, 160 and 100 m and a least reach of 60 m, the middle one is held to the mean
    // of 120 m, below 2.4 * 60 = 144 m; a share of 0.8 then puts the corner at 96 m.
    return plus(middle, toward(angle, share * Math.min(near[1] ?? least, 2.4 * least, mean)));
  });
  return curve(corners, 25, true);
}

/** The outline's corners without those that lie within `apart` metres of one that was kept before. */
function spaced(outline: readonly Point[], apart: number): Point[] {
  // The order of the outline decides who stays, since the first corner is kept and later ones give
  // way. With corners at 0, 50 and 100 m on a line and `apart` 90, those at 0 and 100 remain.
  const kept: Point[] = [];
  for (const corner of outline) {
    if (!kept.length || kept.every((other) => distance(other, corner) > apart)) kept.push(corner);
  }
  return kept;
}

/** A round walk with ways in from the streets. */
function drawRoundWalk(
  block: Block,
  land: Land,
  share: number,
  kind: 'footway' | 'path' | 'track' = 'footway',
): Point[] {
  const round = roundOutline(block, share);
  // The first point is repeated at the end so that the walk closes.
  land.way([...round, ...round.slice(0, 1)], kind);
  for (const gate of spaced(block.gates, 90).slice(0, 6)) {
    // Each side of the walk offers its point nearest to the gate, and the closest of these becomes
    // the joint.
    const joints = sides(round, true).map(([a, b]) => nearestOn(a, b, gate));
    const joint = joints.reduce((best, one) => (distance(one, gate) < distance(best, gate) ? one : best));
    // The bend is shifted by 8% of the way's length in a random direction, so a way of 50 m bows
    // by 4 m. This uses one random number for each gate, so changing the number of gates shifts
    // later draws from the same land.
    const bend = plus(between(gate, joint, 0.5), toward(land.random() * 7, distance(gate, joint) * 0.08));
    land.way([gate, bend, joint], kind);
  }
  return round;
}

export function park(name?: string, use: FeatureTags = { leisure: 'park' }) {
  return (block: Block, land: Land): void => {
    land.area(block.outline, use, name);
    const round = drawRoundWalk(block, land, 0.62);
    // These two points lie half the round apart, so the path crosses the park, passing a little
    // beside its middle.
    const [a, b] = [round[0], round[Math.floor(round.length / 2)]];
    if (a && b) land.way([a, plus(block.middle, at(9, 4)), b], 'footway');
  };
}

/** Grass with a pitch as long as the land allows, and a playground beside it. */
export function playingField(block: Block, land: Land): void {
  const { along, length, width, middle } = frameOf(block.outline);
  const yard = new Yard(block, land);
  land.area(block.outline, { landuse: 'grass' });
  // Sizes are tried from the largest down, and the loop ends with the first pitch that gets built.
  // In a frame of 100 by 50 m, 95 is skipped because it needs a depth of 58.9 m, and 60 is tried
  // next with 37.2 m.
  for (const size of [95, 60, 36, 24]) {
    const deep = size * 0.62;
    if (size > length || deep > width) continue;
    if (yard.build(placed(middle, along, rectangle(size, deep, -6, -deep / 2)), { leisure: 'pitch' }, 7)) break;
  }
  // The second end is a fallback, so there is at most one playground.
  for (const u of [-0.36, 0.36]) {
    const corner = plus(middle, times(along, u * length));
    if (yard.build(placed(corner, along, rectangle(15, 11, 0, -5)), { leisure: 'playground' }, 6)) break;
  }
}

/** A paved square between houses; `extras` adds what stands on it. */
export function square(name: string, extras: (block: Block, land: Land) => void) {
  return (block: Block, land: Land): void => {
    land.area(block.outline, { highway: 'pedestrian', area: 'yes' }, name);
    extras(block, land);
  };
}

export function churchyard(name: string, size: number, building: 'church' | 'chapel' | 'monastery' = 'church') {
  return (block: Block, land: Land): void => {
    land.area(block.outline, { landuse: 'grass' });
    const [gate] = block.gates.toSorted((a, b) => distance(a, block.middle) - distance(b, block.middle));
    // `size` is an upper limit. If the nearest edge is 15 m from the middle, a church of 40 m
    // shrinks to 36 m, and its height becomes 18 m.
    const length = Math.min(size, 2 * distanceTo(block.outline, block.middle, true) + 6);
    const tags = { building, amenity: 'place_of_worship', height: Math.round(length / 2) };
    land.area(church(block.middle, 0.12, length), tags, name);
    if (gate) land.way([gate, between(gate, block.middle, 0.45)], 'footway');
  };
}

export function cemetery(name: string, chapel: string) {
  return (block: Block, land: Land): void => {
    land.area(block.outline, { landuse: 'cemetery' }, name);
    const { along, length, width, middle } = frameOf(block.outline);
    const across = left(along);
    for (const u of [-0.24, 0, 0.24]) {
      const from = plus(middle, times(along, u * length));
      land.way([plus(from, times(across, -width * 0.3)), from, plus(from, times(across, width * 0.3))], 'footway');
    }
    land.way([plus(middle, times(along, -length * 0.32)), plus(middle, times(along, length * 0.32))], 'footway');
    const [gate] = block.gates;
    // The way in ends where the first cross path meets the long one, at -0.24 of the length.
    if (gate) land.way([gate, plus(middle, times(along, -length * 0.24))], 'footway');
    land.area(church(plus(middle, times(across, width * 0.17)), angleOf(along), 13), { building: 'chapel' }, chapel);
  };
}

/** Large buildings with yards between them, such as those of a school, a hospital or a factory. */
export function campus(tags: FeatureTags, building: FeatureTags, size = 38) {
  return (block: Block, land: Land): void => {
    land.area(block.outline, tags);
    ranks(block, land, { width: size, depth: size * 0.38, apart: size * 0.7, tags: () => building });
    // The drive needs two gates more than 60 m apart; without them the campus gets none.
    const [first, second] = spaced(block.gates, 60);
    if (first && second)
      land.way(
        curve([first, between(first, block.middle, 0.8), between(second, block.middle, 0.8), second], 15),
        'service',
      );
  };
}

/** Water up to its shore path, with reeds at one end and, if one is named, a lighthouse at the other. */
export function lake(name: string, kind: 'lake' | 'pond' | 'reservoir' = 'lake', lighthouse?: string) {
  return (block: Block, land: Land): void => {
    const shore = roundOutline(block, 0.8);
    land.area(block.outline, { landuse: 'meadow' });
    land.area(shore, { natural: 'water', water: kind }, name);
    const reedCount = Math.floor(shore.length / 4);
    const reeds = shore.slice(0, reedCount);
    // The outer edge lies 22 m further from the lake's middle. It is added in reverse below, so
    // that the ring runs out along the shore and back without crossing itself.
    const outer = reeds.map((point) => plus(point, times(unit(minus(point, block.middle)), 22)));
    land.area([...reeds, ...outer.toReversed()], { natural: 'wetland', wetland: 'reedbed' });
    drawRoundWalk(block, land, 0.92, 'path');
    const pier = shore[Math.floor(shore.length * 0.6)];
    // Everything after this line belongs to the lighthouse, so whatever every lake needs must come
    // before it.
    if (!lighthouse || !pier) return;
    const ashore = minus(pier, block.middle);
    land.area(placed(pier, unit(ashore), rectangle(5, 5, 4, -2.5)), { building: 'yes', height: 17 });
    land.spot(plus(pier, times(unit(ashore), 4)), { man_made: 'lighthouse' }, lighthouse);
  };
}

interface CastleNames {
  /**
   * Used twice, for the wooded slopes and for the peak.
   */
  hill: string;
  castle: string;
  chapel: string;
  ruins: string;
  tower: string;
  cave: string;
  view: string;
  road: string;
  stairs: string;
}

/** A keep, a chapel and a ruined wing behind a wall, with woods down the slopes and two ways up. */
export function castleHill(names: CastleNames) {
  return (block: Block, land: Land): void => {
    const { middle, outline, gates } = block;
    const slopes = roundOutline(block, 0.9);
    // Keeping every third point turns the smooth round into a wall with straight stretches and
    // corners.
    const wall = roundOutline(block, 0.5).filter((_, i) => i % 3 === 0);
    // Dividing by 0.9 undoes the share used for the slopes. If they come within 117 m of the
    // middle, the radius is 130 m and the building plans below keep their written size; smaller
    // hills shrink them in proportion.
    const radius = distanceTo(slopes, middle, true) / 0.9;
    const from = (u: number, v: number) => plus(middle, times(at(u, v), radius));
    land.area(outline, { landuse: 'grass' });
    land.area(slopes, { landuse: 'forest' }, names.hill, [wall]);
    land.line([...wall, ...wall.slice(0, 1)], { barrier: 'city_wall' });

    // The yard gets the wall as its outline, so the buildings are fitted to the castle and not to
    // the whole block.
    const yard = new Yard({ ...block, outline: wall }, land);
    const build = (place: Point, plan: [number, number][], tags: FeatureTags, name?: string) => {
      const scaled = plan.map(([u, v]) => [(u * radius) / 130, (v * radius) / 130] as const);
      yard.build(placed(place, toward(0.3), scaled), tags, 0, name);
    };
    // A U-shaped plan, 44 m wide, around a court 22 m wide that is open on one side.
    const palace: [number, number][] = [
      [-22, -13],
      [22, -13],
      [22, 14],
      [11, 14],
      [11, -3],
      [-11, -3],
      [-11, 14],
      [-22, 14],
    ];
    build(from(-0.1, 0.17), palace, { building: 'yes', height: 19 });
    build(from(0.22, -0.2), rectangle(9, 16, 0, -8), { building: 'chapel', height: 12 }, names.chapel);
    build(from(-0.26, -0.2), rectangle(24, 7, 0, -3), { building: 'ruins', height: 4 }, names.ruins);
    build(from(0.32, 0.14), rectangle(7, 7, 0, -3), { building: 'yes', height: 24 });
    // The spots have places of their own, so a building that is moved above needs its spot moved
    // too.
    land.spot(from(-0.1, 0.12), { historic: 'castle' }, names.castle);
    land.spot(from(0.32, 0.15), { man_made: 'tower', height: 24 }, names.tower);
    land.spot(from(0.04, 0.42), { natural: 'peak' }, names.hill);
    land.spot(from(-0.48, 0.3), { tourism: 'viewpoint' }, names.view);
    land.spot(from(0.3, -0.72), { natural: 'cave_entrance' }, names.cave);

    // The road winds up around the hill; the stairs take the straight way.
    const [gate] = gates;
    // The gate farthest from the first one; if there is just one gate, both ways start there.
    const opposite = gate && gates.toSorted((a, b) => distance(b, gate) - distance(a, gate))[0];
    if (!gate || !opposite) return;
    const start = angleOf(minus(gate, middle));
    const spiral = Array.from({ length: 15 }, (_, i) => {
      // Over fifteen points the road turns from 0.3 to 4.92 radians past the gate, while its share
      // of the way to the edge falls from 0.86 to 0.384.
      return between(middle, edgeToward(block, start + 0.3 + i * 0.33), 0.86 - i * 0.034);
    });
    const court = from(0.04, -0.05);
    const top = spiral.at(-1) ?? middle;
    const landing = between(opposite, middle, 0.55);
    land.way(curve([gate, ...spiral], 14), 'service', names.road);
    land.way([top, court], 'pedestrian');
    land.way([opposite, between(opposite, middle, 0.3), landing], 'steps', names.stairs);
    land.way([landing, court], 'footway');
  };
}

/** The street around a station's yard, on the left of the line when `depth` is positive. */
export function stationStreet(line: readonly Point[], near: Point, depth: number): Point[] {
  // The street begins and ends on the line itself and runs beside it in between.
  const part = line.filter((point) => distance(point, near) < 140);
  return [...part.slice(0, 1), ...beside(part, depth), ...part.slice(-1)];
}

/** The station house beside the line, with its platforms and sidings. */
export function station(line: readonly Point[], name: string) {
  return (block: Block, land: Land): void => {
    land.area(block.outline, { landuse: 'railway' });
    // The line needs at least two points, because the `reduce` below has no starting value and
    // throws on an empty list.
    const joints = sides(line).map(([a, b]) => ({ point: nearestOn(a, b, block.middle), along: unit(minus(b, a)) }));
    const { point, along } = joints.reduce((best, one) =>
      distance(one.point, block.middle) < distance(best.point, block.middle) ? one : best,
    );
    const away = dot(minus(block.middle, point), left(along)) > 0 ? 1 : -1;
    // `u` runs along the line and `v` away from it towards the block, on whichever side that lies.
    // The direction comes from one side of the line, so the layout is straight even where the line
    // curves.
    const trackside = (u: number, v: number) => plus(point, plus(times(along, u), times(left(along), v * away)));
    // Each siding leaves the line and returns to it over 40 m at either end: the first spans 240 m
    // and runs parallel for 160 m, the second 190 m and 110 m.
    for (const [v, reach] of [
      [5, 120],
      [10, 95],
    ] as const) {
      land.line([trackside(-reach, 0), trackside(-reach + 40, v), trackside(reach - 40, v), trackside(reach, 0)], {
        railway: 'rail',
        service: 'siding',
      });
    }
    land.area([trackside(-60, 13), trackside(60, 13), trackside(60, 17), trackside(-60, 17)], {
      railway: 'platform',
      area: 'yes',
    });
    land.area([trackside(-24, 20), trackside(24, 20), trackside(24, 32), trackside(-24, 32)], {
      building: 'train_station',
      height: 11,
    });
    land.spot(trackside(0, 15), { railway: 'station' }, name);
    // Measured from a point 60 m out, beyond the house, so that a gate in front of it wins.
    const [gate] = block.gates.toSorted((a, b) => distance(a, trackside(0, 60)) - distance(b, trackside(0, 60)));
    if (gate) land.way([gate, trackside(0, 38), trackside(0, 32)], 'pedestrian');
  };
}
