import { Color, SRGBColorSpace } from 'three';
import { element } from '../../foundation/page/element';
import type { LayerStyle, RgbaColor, ThemeStyles } from '../types';
import './layers.css';
import { blend, fade, parseColor } from './color';

export { shadeRGB } from './color';

const BACKGROUND: RgbaColor = { r: 14, g: 23, b: 38, a: 1 };

/** The active style sheet in numbers and colours, cached until `reload`, since reading a live style is slow. */
export class Theme implements ThemeStyles {
  /** A hidden element that gets the classes of one map layer after another, to read the style that results. */
  private readonly probe = element('div');
  private readonly styles = new Map<string, LayerStyle>();
  private readonly variables = new Map<string, string>();
  private root = getComputedStyle(document.documentElement);
  bg = BACKGROUND;
  ground = BACKGROUND;

  constructor() {
    const host = element('div', { attributes: { 'aria-hidden': 'true' } }, this.probe);
    host.style.cssText = 'position:absolute;left:-9999px;width:0;height:0;overflow:hidden;pointer-events:none';
    document.body.append(host);
    this.reload();
  }

  reload(): void {
    this.styles.clear();
    this.variables.clear();
    this.root = getComputedStyle(document.documentElement);
    this.bg = readColor(this._var('--map-bg')) ?? BACKGROUND;
    this.ground = readColor(this._var('--ground-color')) ?? this.bg;
  }

  varNum(name: string, fallback: number): number {
    return readNumber(this._var(name)) ?? fallback;
  }

  varRaw(name: string, fallback: string): string {
    return this._var(name).trim() || fallback;
  }

  /** `fallback` is written "#rrggbb". */
  varColor(name: string, fallback: string): Color {
    const color = readColor(this._var(name));
    return color ? engineColor(color) : new Color(fallback);
  }

  bgColor(): Color {
    return engineColor(this.bg);
  }

  groundColor(): Color {
    return engineColor(this.ground);
  }

  styleFor(group: string, subtype: string): LayerStyle {
    const key = `${group}/${subtype}`;
    const known = this.styles.get(key);
    if (known) return known;
    this.probe.className = `mf mf-${group} mf-${group}--${subtype.replace(/[^\w-]/g, '-')}`;
    const style = readLayer(getComputedStyle(this.probe));
    this.styles.set(key, style);
    return style;
  }

  /** Blends a translucent colour with what lies under it, since the map is drawn with opaque materials. */
  bake(color: RgbaColor, under = this.ground): Color {
    return engineColor(blend(color, under));
  }

  private _var(name: string): string {
    let text = this.variables.get(name);
    if (text === undefined) {
      text = this.root.getPropertyValue(name);
      this.variables.set(name, text);
    }
    return text;
  }
}

/** The first dash and gap of a "stroke-dasharray". */
export function parseDash(text: string): readonly [on: number, off: number] | null {
  const [on, off] = text.split(/[\s,]+/).flatMap((piece) => readNumber(piece) ?? []);
  return on !== undefined && off !== undefined && on > 0 ? [on, off] : null;
}

function readLayer(css: CSSStyleDeclaration): LayerStyle {
  const text = (name: string) => css.getPropertyValue(name);
  const number = (name: string) => readNumber(text(name));
  const color = (name: string) => readColor(text(name));
  const opacity = number('opacity') ?? 1;
  return {
    fill: fade(color('fill'), (number('fill-opacity') ?? 1) * opacity),
    stroke: fade(color('stroke'), (number('stroke-opacity') ?? 1) * opacity),
    strokeWidth: Math.max(0.1, number('stroke-width') ?? 1),
    dash: parseDash(text('stroke-dasharray')),
    casing: color('--casing'),
    casingW: number('--casing-w'),
    tieGap: number('--tie-gap'),
    tieLen: number('--tie-len'),
    tieW: number('--tie-w'),
    tieColor: color('--tie-color'),
    labelColor: color('--label-color'),
    height: number('--h'),
    width: number('--w'),
    y: number('--y'),
  };
}

/** The number that a text begins with, whatever its unit. */
function readNumber(text: string): number | null {
  const value = Number.parseFloat(text);
  return Number.isFinite(value) ? value : null;
}

function readColor(text: string): RgbaColor | null {
  return parseColor(text, normaliseColor);
}

/** A canvas knows every colour name, and keeps its old colour when it is given anything else. */
function normaliseColor(name: string): string | null {
  const pen = element('canvas').getContext('2d');
  if (!pen) return null;
  const accepted = (before: string) => {
    pen.fillStyle = before;
    pen.fillStyle = name;
    return pen.fillStyle;
  };
  const color = accepted('#000000');
  return color === accepted('#ffffff') ? color : null;
}

function engineColor({ r, g, b }: RgbaColor): Color {
  return new Color().setRGB(r / 255, g / 255, b / 255, SRGBColorSpace);
}
