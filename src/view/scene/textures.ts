import { Color, LinearFilter, type Texture } from 'three';
import { finish, makeCanvas, tintedCanvas } from './pen';

const DEFAULT_OUTLINE = 'rgba(0,0,0,.8)';
const DEFAULT_FAMILY = 'system-ui, "Segoe UI", Roboto, sans-serif';

/** The sky from its top down to the horizon. */
export function gradientTexture(top: Color, bottom: Color): Texture {
  const pen = makeCanvas(4, 256);
  const gradient = pen.createLinearGradient(0, 0, 0, 256);
  gradient.addColorStop(0, top.getStyle());
  gradient.addColorStop(0.72, new Color().lerpColors(top, bottom, 0.7).getStyle());
  gradient.addColorStop(1, bottom.getStyle());
  pen.fillStyle = gradient;
  pen.fillRect(0, 0, 4, 256);
  const texture = finish(pen);
  texture.minFilter = LinearFilter;
  texture.generateMipmaps = false;
  return texture;
}

/** A white disc with a dark rim, which takes the colour of its point. */
export function dotTexture(): Texture {
  const pen = makeCanvas(64, 64);
  pen.beginPath();
  pen.arc(32, 32, 26, 0, 2 * Math.PI);
  pen.fillStyle = '#fff';
  pen.fill();
  pen.lineWidth = 8;
  pen.strokeStyle = 'rgba(0,0,0,.55)';
  pen.stroke();
  return finish(pen);
}

export interface TextPicture {
  texture: Texture;
  /** Page pixels; the picture is twice as dense. */
  w: number;
  h: number;
}

const HEIGHT = 40;

export function textTexture(
  text: string,
  color: string,
  outline = DEFAULT_OUTLINE,
  family = DEFAULT_FAMILY,
): TextPicture {
  const font = `600 26px ${family}`;
  const ruler = makeCanvas(1, 1);
  ruler.font = font;
  const width = Math.ceil(ruler.measureText(text).width) + 24;
  const pen = tintedCanvas(width, HEIGHT, outline);
  pen.font = font;
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  pen.lineJoin = 'round';
  pen.lineWidth = 8;
  pen.strokeStyle = outline;
  pen.strokeText(text, width / 2, HEIGHT / 2);
  pen.fillStyle = color;
  pen.fillText(text, width / 2, HEIGHT / 2);
  return { texture: finish(pen), w: width / 2, h: HEIGHT / 2 };
}
