import { SpriteMaterial } from 'three';
import type { Theme } from '../theme/theme3d';
import type { RgbaColor } from '../types';
import type { LabelChoice } from './labelchoice';
import { textSize, textTexture } from './textures';

const DEFAULT_COLOR: RgbaColor = { r: 230, g: 235, b: 245, a: 1 };
const FADE_MS = 200;

/** A name as it is drawn, shared by every place where it stands. */
export class NamePicture {
  readonly material = new SpriteMaterial({ depthTest: false, depthWrite: false, sizeAttenuation: false, opacity: 0 });
  /** Page pixels; known before anything is drawn. */
  readonly px: { w: number; h: number };
  /** Whether it was drawn since the theme last changed. */
  fresh = false;
  private drawnAt = 0;

  constructor(
    private readonly text: string,
    private readonly layer: LabelChoice['feature']['properties'],
    private readonly theme: Theme,
  ) {
    this.px = textSize(text, this.family);
  }

  get drawn(): boolean {
    return this.material.map !== null;
  }

  private get family(): string | undefined {
    return this.theme.varRaw('--label-font', '') || undefined;
  }

  /** A name in old colours stays until the new one takes its place. */
  draw(now: number): void {
    const { theme, text, layer, material } = this;
    const { labelColor, fill, stroke } = theme.styleFor(layer.g, layer.s);
    const color = `#${theme.bake(labelColor ?? fill ?? stroke ?? DEFAULT_COLOR).getHexString()}`;
    const outline = theme.varRaw('--label-outline', '') || undefined;
    if (!this.drawn) this.drawnAt = now;
    material.map?.dispose();
    material.map = textTexture(text, color, outline, this.family);
    Object.assign(this.px, textSize(text, this.family));
    this.fresh = true;
  }

  /** A new name comes softly. */
  fade(now: number): void {
    const { material } = this;
    if (material.opacity < 1) material.opacity = Math.min(1, (now - this.drawnAt) / FADE_MS);
  }

  dispose(): void {
    this.material.map?.dispose();
    this.material.dispose();
  }
}
