/*
 * Draws a float and a far shore with its water as canvases, from path strings and plain shapes
 * instead of picture files. The shore is built from back to front in units of a 400 by 500
 * picture: hills, trees and bushes, the water, their reflection, gleams, and reeds in front unless
 * the water is 'to'. The order matters, because the reflection copies what the canvas already
 * holds.
 */
import type { WaterKind } from '../../foundation/config/config.activities';
import type { Daypart } from '../../foundation/config/types';
import { drawGround, drawnLand, inked, plant, PLANTS, fillPath } from '../../stages/flat/inked';

export const drawnFloat = (): HTMLCanvasElement =>
  inked(36, 100, [
    ['#c8963c', 'M16 4h4v24h-4z'],
    ['#6a442a', 'M16 78h4v20h-4z'],
    ['#f0e6cc', 'M18 22Q34 42 32 58Q29 76 18 82Q7 76 4 58Q2 42 18 22z'],
    ['#b23c2c', 'M18 22Q31 36 32 50Q18 55 4 50Q5 36 18 22z'],
  ]);

/**
 * The stems stand on y = 0 and grow towards negative y, so a translation puts their foot at the
 * wanted point and scaling keeps it there.
 */
const REEDS = 'M0 0q-3 -50 4 -96q3 50 0 96zM12 0q2 -40 -4 -78q7 36 8 78zM22 0q0 -56 10 -104q-2 56 -6 104z';
const MACE = 'M30 -84h5v-24h-5z';

/** The far shore and its reflection in the water. */
export const drawnShore = (water: WaterKind, daypart: Daypart): HTMLCanvasElement => {
  const isLake = water === 'to';
  const horizon = isLake ? 165 : 180;
  return drawnLand([400, 500], horizon, daypart, (pen) => {
    const hills = `M0 ${horizon}V104Q70 66 140 96Q210 124 270 92Q340 70 400 112V${horizon}z`;
    fillPath(pen, isLake ? '#8fa468' : '#94995f', hills);
    const [fir, tree, bush] = [PLANTS.fenyofa(), PLANTS.lombosfa(), PLANTS.bokor()];
    for (let i = 0; i < 15; i++) {
      // The remainder mixes the heights without chance: at 'to' the trees are 66, 80, 94, 73 and
      // 87 high, then the row repeats.
      const high = (isLake ? 66 : 48) + ((i * 7) % 5) * 7;
      plant(pen, (isLake ? i % 5 === 3 : i % 3 > 0) ? tree : fir, 8 + 28 * i, horizon - 2, high);
    }
    for (let x = 20; x < 400; x += 74) plant(pen, bush, x, horizon + 1, 15);
    const shore = pen.canvas;
    drawGround(pen, horizon, isLake ? '#7fa9a480' : '#8a9a7280', isLake ? '#5f8f9b90' : '#5d756090');
    pen.save();
    pen.globalAlpha = 0.35;
    // Together with the flip below, this turns y into 2 * horizon − y, so the shoreline stays in
    // place and a treetop at 100 appears at 230 when the horizon is 165.
    pen.translate(0, 2 * horizon);
    pen.scale(1, -1);
    pen.beginPath();
    // Measured in flipped units, so it leaves just the land above the horizon to be mirrored, not
    // the water.
    pen.rect(0, 0, 400, horizon);
    pen.clip();
    pen.drawImage(shore, 0, 0, 400, 500);
    pen.restore();
    for (let i = 0; i < 16; i++) {
      const [y, long] = [horizon + 60 + 16 * i, 20 + 3 * i];
      const gleam = `M${60 + ((i * 137) % 230)} ${y}q${long} -3 ${2 * long} 0q${-long} 3 ${-2 * long} 0z`;
      fillPath(pen, 'rgb(240 238 214 / 24%)', gleam);
    }
    if (isLake) return;
    for (const [x, y, high] of [
      [78, 330, 1],
      [104, 300, 0.7],
      [290, 296, 0.7],
    ] as const) {
      pen.save();
      pen.translate(x, y);
      pen.scale(high, high);
      fillPath(pen, '#66753c', REEDS);
      fillPath(pen, '#5e3c24', MACE);
      pen.restore();
    }
  });
};
