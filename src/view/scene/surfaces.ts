import {
  DoubleSide,
  FrontSide,
  MeshLambertMaterial,
  PointsMaterial,
  type MeshBasicMaterial,
  type Texture,
} from 'three';
import type { Theme } from '../theme/theme3d';
import type { SceneMaterials } from '../types';
import { levelMaterial, type LevelLight } from './levelmaterial';
import { furrowTexture, grassTexture, paperTexture, PATTERN_GAIN, soilTexture, waveTexture } from './patterns';
import { dotTexture } from './textures';

/**
 * The surfaces with a pattern of their own, and how often it repeats while the paper pattern of all other ground
 * repeats once.
 */
const PATTERNS = {
  water: { texture: waveTexture, repeat: 0.22 },
  nature: { texture: grassTexture, repeat: 0.3 },
  landuse: { texture: soilTexture, repeat: 0.45 },
  'landuse:farmland': { texture: furrowTexture, repeat: 0.28 },
};

function dots(size: number): PointsMaterial {
  return new PointsMaterial({
    vertexColors: true,
    size,
    sizeAttenuation: false,
    map: dotTexture(),
    transparent: true,
    alphaTest: 0.35,
    // A dot is larger than its height above the ground, so the ground would hide its lower part.
    depthTest: false,
  });
}

/** The materials that all tiles share. */
export class Surfaces implements SceneMaterials {
  readonly ground: MeshBasicMaterial;
  readonly building = new MeshLambertMaterial({
    vertexColors: true,
    side: DoubleSide,
    // If both sides cast shadows, walls would show stripes of their own shadow.
    shadowSide: FrontSide,
  });
  readonly poi = dots(9);
  readonly place = dots(13);
  surface?: Record<string, MeshBasicMaterial>;
  paper: Texture | null = null;
  /** The strength of the current patterns; null without any. */
  private strength: number | null | undefined;

  constructor(
    private readonly theme: Theme,
    private readonly light: LevelLight,
  ) {
    this.ground = levelMaterial(light);
    this.paint();
  }

  /** Makes the theme's patterns anew if their strength changed. Meshes that use the old ones must be built again. */
  paint(): void {
    const patterned = this.theme.varRaw('--texture', 'none') === 'paper';
    const strength = patterned ? this.theme.varNum('--texture-strength', 0.5) : null;
    if (strength === this.strength) return;
    this.strength = strength;
    this.paper?.dispose();
    for (const material of Object.values(this.surface ?? {})) {
      material.map?.dispose();
      material.dispose();
    }
    this.paper = strength === null ? null : paperTexture(strength);
    applyPattern(this.ground, this.paper);
    if (strength === null) delete this.surface;
    else this.surface = this.patterned(strength);
  }

  private patterned(strength: number): Record<string, MeshBasicMaterial> {
    const entries = Object.entries(PATTERNS).map(([key, { texture, repeat }]) => {
      const pattern = texture(strength);
      pattern.repeat.set(repeat, repeat);
      const material = levelMaterial(this.light);
      applyPattern(material, pattern);
      return [key, material] as const;
    });
    return Object.fromEntries(entries);
  }
}

/** Puts a pattern on a material without darkening it: the pattern's middle grey leaves the colour as it is. */
export function applyPattern(material: MeshBasicMaterial | MeshLambertMaterial, pattern: Texture | null): void {
  if (!material.map !== !pattern) material.needsUpdate = true;
  material.map = pattern;
  material.color.setScalar(pattern ? PATTERN_GAIN : 1);
}
