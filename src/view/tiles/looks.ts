import type { FeatureGroup } from '../../map/tiles/types';
import type { LayerStyle, ThemeStyles } from '../types';
import { shadeRGB } from '../theme/color';
import { areaY, lineY } from './heights';
import type { Rgb } from './tribuf';

/** How the areas and points of one layer are drawn. */
export interface AreaLook {
  color: Rgb;
  /** In layer-height units. */
  y: number;
  /** The mesh to which the areas belong. */
  surface: string;
}

export interface BuildingLook {
  wall: Rgb;
  roof: Rgb;
  /** Metres, for buildings whose height the map doesn't tell. */
  height: number;
  heightScale: number;
}

/** How the lines of one layer are drawn in one tile, in metres; heights in layer-height units. */
export interface LineLook {
  color: Rgb;
  half: number;
  y: number;
  dash: readonly [on: number, off: number] | null;
  casing: { color: Rgb; half: number } | null;
  /** `reach` is half a tie's length, `half` half its thickness. */
  ties: { color: Rgb; gap: number; reach: number; half: number } | null;
}

export interface LineScale {
  /** Metres per style pixel across a line. */
  width: number;
  /** The width of the thinnest line, in metres. */
  thinnest: number;
  /** The width of the thinnest edge, in metres. */
  hairline: number;
  /** Metres per style pixel along a line. */
  along: number;
}

/** The width of the thinnest edge, in pixels: a thinner one would break into dots on the tilted map. */
const HAIRLINE = 1.2;

/** The measures of lines on a map with `mpp` metres per pixel. */
export function lineScale(theme: ThemeStyles, mpp: number): LineScale {
  const width = theme.varNum('--road-width-scale', 2.4);
  return {
    width,
    thinnest: theme.varNum('--road-min-px', 1.7) * mpp,
    hairline: HAIRLINE * mpp,
    along: Math.max(width, mpp),
  };
}

export function areaLook(theme: ThemeStyles, group: FeatureGroup, subtype: string): AreaLook | null {
  const style = theme.styleFor(group, subtype);
  const color = style.fill ?? style.stroke;
  if (!color) return null;
  // Farmland has a mesh of its own, so that only it gets furrows.
  const surface = group === 'landuse' && subtype === 'farmland' ? 'landuse:farmland' : group;
  return { color: theme.bake(color), y: style.y ?? areaY(group), surface };
}

export function buildingLook(theme: ThemeStyles, group: FeatureGroup, subtype: string): BuildingLook | null {
  const style = theme.styleFor(group, subtype);
  const color = style.fill ?? style.stroke;
  if (!color) return null;
  return {
    wall: theme.bake(shadeRGB(color, theme.varNum('--wall-shade', 0.72))),
    roof: theme.bake(shadeRGB(color, theme.varNum('--roof-shade', 1.12))),
    height: style.height ?? 9,
    heightScale: theme.varNum('--building-height-scale', 1),
  };
}

export function lineLook(theme: ThemeStyles, scale: LineScale, group: FeatureGroup, subtype: string): LineLook | null {
  const style = theme.styleFor(group, subtype);
  const color = style.stroke ?? style.fill;
  if (!color) return null;
  const half = Math.max(style.width ?? style.strokeWidth * scale.width, scale.thinnest) / 2;
  return {
    color: theme.bake(color),
    half,
    y: style.y ?? lineY(group, subtype),
    dash: style.dash && [style.dash[0] * scale.along, style.dash[1] * scale.along],
    casing: casingOf(theme, style, half, scale),
    ties: tiesOf(theme, style, half, scale),
  };
}

/** An edge that would be thinner than `scale.hairline` is drawn that wide, and paler by the same factor. */
function casingOf(theme: ThemeStyles, { casing, casingW }: LayerStyle, half: number, scale: LineScale) {
  if (!casing || !casingW || casingW < 0) return null;
  const thin = casingW * scale.width;
  const width = Math.max(thin, scale.hairline);
  return { color: theme.bake({ ...casing, a: (casing.a * thin) / width }), half: half + width };
}

function tiesOf(theme: ThemeStyles, style: LayerStyle, half: number, scale: LineScale): LineLook['ties'] {
  const { tieGap, tieLen, tieW } = style;
  const color = style.tieColor ?? style.stroke ?? style.fill;
  if (!color || !tieGap || tieGap < 0) return null;
  return {
    color: theme.bake(color),
    gap: tieGap * scale.along,
    reach: (tieLen || 3) * half,
    half: Math.max(0.05, (tieW || 0.9) * half),
  };
}
