import type { Look } from './brush';
import type { SCENES } from './scenes';

/** Colours of the lights on the figure: near white, so that it stands out against every backdrop. */
interface Lights {
  key: number;
  hemi: readonly [sky: number, ground: number];
}

export type SceneName = keyof typeof SCENES;

export interface SceneryDef extends Look, Partial<Lights> {
  name: string;
  scene: SceneName;
  /** A 3D street stands in front of the backdrop, which is only its sky. */
  street?: boolean;
}

type Colours = readonly [top: string, bottom: string, glow: string, shape: string, floor: string];

function scenery(
  scene: SceneName,
  name: string,
  horizon: number,
  colours: Colours,
  more?: Partial<SceneryDef>,
): SceneryDef {
  const [top, bottom, glow, shape, floor] = colours;
  return { scene, name, horizon, top, bottom, glow, shape, floor, ...more };
}

/** The sceneries by category. A scenery's index in its list is its variant. */
export const CATEGORIES = {
  nature: [
    scenery('forest', 'Éjszakai rengeteg', 0.6, ['#0a1410', '#16200f', '#8fd9a0', '#050c08', '#0b1a10']),
    scenery('swamp', 'Ködös mocsár', 0.66, ['#0b1416', '#131e1c', '#86c9c0', '#050d0e', '#0a1616']),
    scenery('cave', 'Barlangszáj', 0.58, ['#0c0f10', '#14161a', '#cfe3ff', '#05070a', '#101216'], {
      key: 0xe6efff,
      hemi: [0xb9c6d8, 0x24282e],
    }),
  ],
  history: [
    scenery('ruin', 'Várrom', 0.63, ['#120f0c', '#241d15', '#e8a24a', '#0a0806', '#1a1410']),
    scenery('battlefield', 'Csatatér alkonyatkor', 0.7, ['#17110c', '#241a12', '#ff9a4a', '#0b0705', '#1b1209']),
    scenery('crypt', 'Kripta', 0.6, ['#0e0d0b', '#1b1814', '#cbb37a', '#070605', '#14110d'], {
      key: 0xf2e6cc,
      hemi: [0xb6a98c, 0x2c261c],
    }),
  ],
  faith: [
    scenery('chapel', 'Kápolna', 0.55, ['#0b0a18', '#191428', '#c9a6ff', '#060512', '#120e1e']),
    scenery('cemetery', 'Éjszakai temető', 0.64, ['#0a0d16', '#141826', '#a8c6ff', '#05070e', '#0e1220'], {
      key: 0xeef3ff,
      hemi: [0xbcc8e4, 0x232a3a],
    }),
    scenery('altar', 'Gyertyás oltár', 0.62, ['#100a12', '#1e1416', '#ffc98a', '#080509', '#1a1012'], {
      key: 0xfff0dc,
      hemi: [0xe0c0a8, 0x2e2020],
    }),
  ],
  culture: [
    scenery('hall', 'Oszlopcsarnok', 0.62, ['#140f0a', '#2a1e12', '#ffc27a', '#0b0805', '#1c130c']),
    scenery('theatre', 'Színpad, függönnyel', 0.74, ['#180a0c', '#2a1013', '#ffb27a', '#0d0406', '#200c0e']),
    scenery('library', 'Könyvtár', 0.58, ['#130f09', '#241b10', '#ffd08a', '#0a0704', '#191108']),
  ],
  health: [
    scenery('vapor', 'Ispotály párája', 0.58, ['#08130f', '#12211f', '#7fe0c8', '#040c0a', '#0a1a18']),
    scenery('apothecary', 'Patika polcai', 0.6, ['#0d1310', '#1a2018', '#cfe08a', '#060a07', '#121a12']),
    scenery('plague', 'Pestisverem', 0.7, ['#0f1109', '#1d2012', '#b9c74a', '#070803', '#141708'], {
      key: 0xf0f4d8,
      hemi: [0xc2cca0, 0x262a16],
    }),
  ],
  civic: [
    scenery('city', 'Éjszakai utca', 0.66, ['#0a0f1c', '#151d2c', '#ffb765', '#05080f', '#0e1522']),
    scenery('alley', 'Sikátor', 0.52, ['#0a0d14', '#141a22', '#ffcf8a', '#04060a', '#0d1218']),
    scenery('market', 'Éjszakai piac', 0.66, ['#0c0f18', '#1a1a20', '#ffb765', '#06080c', '#12141a']),
  ],
  chase: [
    scenery('utca', 'Éjszakai utca', 0.3, ['#060a16', '#1b1d27', '#ffb46a', '#05070d', '#07090e'], { street: true }),
    scenery('sikator', 'Sikátor', 0.3, ['#04060b', '#13161c', '#bccdf0', '#030406', '#06080b'], {
      street: true,
      key: 0xe8eeff,
      hemi: [0xa8b4cc, 0x1c2028],
    }),
    scenery('ter', 'Főtér', 0.3, ['#081024', '#1e2231', '#ffc27a', '#060912', '#080b12'], { street: true }),
    scenery('piac', 'Vásárutca', 0.3, ['#0a0b15', '#201b1d', '#ffa95e', '#07060a', '#0a0809'], { street: true }),
    scenery('rakpart', 'Rakpart', 0.3, ['#040a18', '#141c29', '#9fc2ff', '#03060c', '#060a10'], {
      street: true,
      key: 0xeef3ff,
      hemi: [0xa9b8d4, 0x1a2230],
    }),
  ],
  target: [
    scenery('lotervar', 'Lőtér a várfal alatt', 0.5, ['#0e0b09', '#2a2016', '#ffb35a', '#090605', '#1a130c']),
    scenery('tisztas', 'Erdei tisztás alkonyatkor', 0.52, ['#0b110f', '#232517', '#ffc777', '#050906', '#141a0f']),
    scenery('lovolde', 'Vásári céllövölde', 0.5, ['#110a0e', '#2a1a1a', '#ffad6a', '#0a0507', '#1d1012']),
    scenery('topart', 'Tópart holdfénynél', 0.5, ['#050a15', '#141c26', '#a9c6ff', '#03060b', '#0b1018'], {
      key: 0xf2f4ff,
      hemi: [0xb4c2dc, 0x1c2430],
    }),
  ],
  dice: [scenery('kocsmafal', 'Kocsmafal', 0.22, ['#0d0906', '#1f150c', '#ffa95a', '#070403', '#140d07'])],
} satisfies Record<string, readonly SceneryDef[]>;

export type SceneryCategory = keyof typeof CATEGORIES;

/** The lights for the sceneries of a category that have none of their own. */
export const LIGHTS: Record<SceneryCategory, Lights> = {
  nature: { key: 0xeaf3dc, hemi: [0xbcd2bd, 0x2c3a1e] },
  history: { key: 0xfff0d8, hemi: [0xc9b48c, 0x3a2c1c] },
  faith: { key: 0xf6ecff, hemi: [0xc6bcea, 0x2a2038] },
  culture: { key: 0xfff1dc, hemi: [0xe8c69a, 0x3c2a18] },
  health: { key: 0xe8fff8, hemi: [0xb4d8d2, 0x1e3230] },
  civic: { key: 0xffeed8, hemi: [0xb2c0dc, 0x24303f] },
  chase: { key: 0xfff0dc, hemi: [0xb6bed6, 0x262a36] },
  target: { key: 0xfff2dc, hemi: [0xd6c6a2, 0x2c2216] },
  dice: { key: 0xffe9c8, hemi: [0xd8b98a, 0x2a1a0e] },
};
