import type { Texture } from 'three';
import type { Theme } from '../theme/theme3d';
import type { RgbaColor } from '../types';
import type { LabelChoice } from './labelchoice';
import { textSize, textTexture } from './textures';

const DEFAULT_COLOR: RgbaColor = { r: 230, g: 235, b: 245, a: 1 };

/** The picture of a name, shared by all places where the name is shown. */
export class NamePicture {
  /** Null until the picture is drawn. */
  texture: Texture | null = null;
  /** Page pixels; known before anything is drawn. */
  readonly px: { w: number; h: number };
  /** Whether the picture was drawn after the last change of the theme. */
  fresh = false;

  constructor(
    private readonly text: string,
    private readonly layer: LabelChoice['feature']['properties'],
    private readonly theme: Theme,
  ) {
    this.px = textSize(text, this.family);
  }

  private get family(): string | undefined {
    return this.theme.varRaw('--label-font', '') || undefined;
  }

  draw(): void {
    const { theme, text, layer } = this;
    const { labelColor, fill, stroke } = theme.styleFor(layer.g, layer.s);
    const color = `#${theme.bake(labelColor ?? fill ?? stroke ?? DEFAULT_COLOR).getHexString()}`;
    const outline = theme.varRaw('--label-outline', '') || undefined;
    this.texture?.dispose();
    this.texture = textTexture(text, color, outline, this.family);
    Object.assign(this.px, textSize(text, this.family));
    this.fresh = true;
  }

  dispose(): void {
    this.texture?.dispose();
  }
}
