import { vagas } from './coastcut';
import { joinPieces, pointAt } from './coastjoin';
import type { GeoBBox, LonLat } from './types';

/**
 * At the edge of a map, coastlines break off in the middle of a tile. If no whole coastline crosses the tile, this
 * extends the longest broken one in a straight line beyond the tile, so that land and water stay apart.
 */
export function mendCoast(tile: GeoBBox, coast: LonLat[][]): LonLat[][] {
  const joined = joinPieces(coast.flatMap((line) => vagas(tile, line)));
  const open = joined.filter((piece) => !piece.zart);
  if (!open.length || open.some((piece) => piece.eleje && piece.vege)) return coast;

  const { pts, eleje, vege } = open.reduce((a, b) => (span(b.pts) > span(a.pts) ? b : a));
  const first = pointAt(pts, 0);
  const last = pointAt(pts, -1);
  const reach = (tile.maxLon - tile.minLon + tile.maxLat - tile.minLat) / (span(pts) || 1);
  const [dx, dy] = [(last[0] - first[0]) * reach, (last[1] - first[1]) * reach];
  const mended = [...pts];
  if (!eleje) mended.unshift([first[0] - dx, first[1] - dy]);
  if (!vege) mended.push([last[0] + dx, last[1] + dy]);
  return [mended, ...joined.filter((piece) => piece.zart).map((piece) => piece.pts)];
}

/** The distance between a line's two ends, in degrees. */
function span(line: LonLat[]): number {
  const [a, b] = [pointAt(line, 0), pointAt(line, -1)];
  return Math.hypot(b[0] - a[0], b[1] - a[1]);
}
