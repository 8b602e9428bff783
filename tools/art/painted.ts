// The house's painter: shapes become ink line, wash, light from the upper left and paper grain.
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { chromiumFlags, findChromium } from '../setup/chromium.mjs';

export const PAINT = {
  ink: '#2d2013',
  parchment: '#ead9b5',
  paper: '#d9c294',
  walnut: '#5d4029',
  leather: '#8a5a34',
  candle: '#f0c36a',
  gold: '#d9a13f',
  moss: '#7d8f47',
  lake: '#5f97a5',
  oxblood: '#a3382b',
  ash: '#9a9082',
  steel: '#aab0ae',
} as const;

export interface Picture {
  /** Under public/icons; its ending names the format. */
  file: string;
  /** Shapes from `wash`, `ink` and `turned`, in a box 100 high. */
  shapes: string;
  /** Pixels. */
  height: number;
  /** Width by height. */
  ratio?: number;
}

type Color = keyof typeof PAINT;

/** An outlined area of one colour, modelled by the light. */
export const wash = (color: Color | `#${string}`, d: string, line = 2) =>
  `<path d="${d}" fill="${PAINT[color as Color] ?? color}" filter="url(#wash)"/>` + ink(d, line);

/** A pen line. */
export const ink = (d: string, width = 2, color: Color | `#${string}` = 'ink') =>
  width ? `<path d="${d}" fill="none" stroke="${PAINT[color as Color] ?? color}" stroke-width="${width}"/>` : '';

export const turned = (degrees: number, shapes: string, x = 50, y = 50) =>
  `<g transform="rotate(${degrees} ${x} ${y})">${shapes}</g>`;

export const moved = (x: number, y: number, shapes: string, scale = 1) =>
  `<g transform="translate(${x} ${y}) scale(${scale})">${shapes}</g>`;

/** Mirrored left to right in the box of a square picture. */
export const mirrored = (shapes: string) => `<g transform="matrix(-1 0 0 1 100 0)">${shapes}</g>`;

export const circle = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0z`;

/** A circle that is left out of the area around it. */
export const hole = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 1 ${2 * r} 0a${r} ${r} 0 1 1 ${-2 * r} 0z`;

/** The shade of a wash swells with the damp of the paper, and its grain shows through. */
const FILTERS = `
<filter id="wash" x="-20%" y="-20%" width="140%" height="140%" color-interpolation-filters="sRGB">
  <feGaussianBlur in="SourceAlpha" stdDeviation="2.4"/>
  <feDiffuseLighting surfaceScale="5" lighting-color="#fffaf0" result="light">
    <feDistantLight azimuth="225" elevation="48"/>
  </feDiffuseLighting>
  <feComposite in="SourceGraphic" in2="light" operator="arithmetic" k1="0.95" k2="0.3" result="lit"/>
  <feTurbulence type="fractalNoise" baseFrequency="0.035" numOctaves="3" seed="7"/>
  <feColorMatrix values="0.9 0 0 0 0.52  0.9 0 0 0 0.52  0.9 0 0 0 0.52  0 0 0 0 1" result="damp"/>
  <feTurbulence type="fractalNoise" baseFrequency="0.7" numOctaves="2" seed="3"/>
  <feColorMatrix values="0.45 0 0 0 0.77  0.45 0 0 0 0.77  0.45 0 0 0 0.77  0 0 0 0 1" result="grain"/>
  <feComposite in="lit" in2="damp" operator="arithmetic" k1="1"/>
  <feComposite in2="grain" operator="arithmetic" k1="1"/>
  <feComposite in2="SourceAlpha" operator="in"/>
</filter>
<filter id="hand" x="-5%" y="-5%" width="110%" height="110%" color-interpolation-filters="sRGB">
  <feMorphology in="SourceAlpha" operator="dilate" radius="0.5" result="rim"/>
  <feFlood flood-color="${PAINT.ink}"/>
  <feComposite in2="rim" operator="in" result="edge"/>
  <feMerge result="drawn"><feMergeNode in="edge"/><feMergeNode in="SourceGraphic"/></feMerge>
  <feTurbulence type="fractalNoise" baseFrequency="0.045" numOctaves="2" seed="11" result="tremor"/>
  <feDisplacementMap in="drawn" in2="tremor" scale="1.8" xChannelSelector="R" yChannelSelector="G"/>
</filter>`;

function svg({ shapes, height, ratio = 1 }: Picture): string {
  const width = Math.round(height * ratio);
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${100 * ratio} 100">
    <defs>${FILTERS}</defs>
    <g filter="url(#hand)" stroke-linecap="round" stroke-linejoin="round">${shapes}</g></svg>`;
}

/** Paints every picture into public/icons. */
export async function paint(pictures: Picture[]): Promise<void> {
  const browser = await chromium.launch({ executablePath: findChromium(), args: chromiumFlags });
  const page = await browser.newPage();
  for (const picture of pictures) {
    const address = await page.evaluate(
      async ([source = '', type]) => {
        const image = new Image();
        image.src = `data:image/svg+xml,${encodeURIComponent(source)}`;
        await image.decode();
        const canvas = document.createElement('canvas');
        canvas.width = image.width;
        canvas.height = image.height;
        canvas.getContext('2d')?.drawImage(image, 0, 0);
        return canvas.toDataURL(type, 0.86);
      },
      [svg(picture), picture.file.endsWith('.png') ? 'image/png' : 'image/webp'],
    );
    const file = fileURLToPath(new URL(`../../public/icons/${picture.file}`, import.meta.url));
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, Buffer.from(address.slice(address.indexOf(',') + 1), 'base64'));
  }
  await browser.close();
}
