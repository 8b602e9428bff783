import { Color, type ColorRepresentation, MathUtils, type Scene, type Vector3Like } from 'three';
import type { Range } from '../../foundation/config/types';
import { sfx } from '../sound/audio';
import { sparkTextures } from './sparkshapes';
import { type Mote, SpritePool } from './spritepool';

export interface SparkSettings {
  /** How many flashes in a burst. */
  count?: Range;
  /** Seconds. */
  life?: Range;
  /** Shares of the figure's height. */
  size?: Range;
  silent?: boolean;
}

/** The sizes at which a flash begins and ends. */
interface Growth {
  from: number;
  to: number;
}

export type SparkItem = Mote & Growth;

const TINTS = ['#fff4d6', '#ffd79a', '#ffb066'];
const MOST = 10;
const ORDER = 10;
const { lerp, randFloat, randInt } = MathUtils;

/** Flashes of light. In a fight they mark a blow at the moment of the tap, long before a sword could arrive. */
export class Sparks {
  private readonly pool: SpritePool<Growth>;
  private readonly shapes = sparkTextures();
  private readonly tints: Color[];

  constructor(
    scene: Scene,
    tint: ColorRepresentation,
    private readonly settings: SparkSettings = {},
  ) {
    this.pool = new SpritePool(scene, { depthTest: false }, ORDER);
    this.tints = [...TINTS, tint].map((colour) => new Color(colour));
  }

  /**
   * Shows flashes in front of a figure of this size. Returns them, for a stage that moves them to where its blow fell.
   */
  burst(figure: Vector3Like, settings: SparkSettings = {}): SparkItem[] {
    const { count = [2, 4], life, size, silent } = { ...this.settings, ...settings };
    const flashes: SparkItem[] = [];
    const kinds = Array.from({ length: Math.round(randFloat(...count)) }, () => randInt(0, this.shapes.length - 1));
    for (const kind of kinds) {
      const flash = this.launch(kind, figure, life, size);
      // The pool is exhausted. No sound either: nobody would hear one blow among so many.
      if (!flash) return flashes;
      flashes.push(flash);
    }
    if (!silent) sfx('spark', kinds[0]);
    return flashes;
  }

  private launch(
    kind: number,
    { x, y, z }: Vector3Like,
    life: Range = [0.22, 0.42],
    share: Range = [0.16, 0.42],
  ): SparkItem | undefined {
    const { map = null, scale = 1 } = this.shapes[kind] ?? {};
    const size = randFloat(...share) * y * scale;
    const flash = this.pool.take(MOST, randFloat(...life), { from: 0.55 * size, to: 1.35 * size });
    if (!flash) return undefined;
    const { sprite } = flash;
    sprite.material.map = map;
    sprite.material.color.set(this.tints[randInt(0, this.tints.length - 1)] ?? 'white');
    sprite.material.rotation = randFloat(0, 2 * Math.PI);
    sprite.scale.setScalar(flash.from);
    const height = randFloat(0.35, 0.85) * y;
    sprite.position.set(randFloat(-0.45, 0.45) * x, height, 0.5 * z + randFloat(0.15, 0.5) * y);
    return flash;
  }

  step(dt: number): void {
    this.pool.step(dt, ({ sprite, from, to }, age) => {
      sprite.material.opacity = 0.85 * Math.min(age / 0.18, (1 - age) / 0.82) ** 2;
      sprite.scale.setScalar(lerp(from, to, 1 - (1 - age) ** 2));
    });
  }
}
