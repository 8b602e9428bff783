import {
  AdditiveBlending,
  Group,
  MathUtils,
  SRGBColorSpace,
  Sprite,
  SpriteMaterial,
  type Texture,
  TextureLoader,
} from 'three';
import { easeOut } from '../../stages/small/ease';
import { CELLA, SZEM } from './measures';
import { derengesTextura } from './textures';

const TAKE_MS = 420;
/** How long the player sees a chest closed after finding it, and how long it then leaps. */
const CLOSED_MS = 550;
const LEAP_MS = 420;

function pictureOf(path: string): Texture {
  const map = new TextureLoader().load(path);
  map.colorSpace = SRGBColorSpace;
  return map;
}

/** A thing to find, in a golden glow. */
export class Treasure {
  readonly group = new Group();
  private readonly glow: Sprite;
  private readonly picture: Sprite;
  private taken: number | undefined;
  private opensAt = Infinity;
  private readonly inside: Texture | undefined;

  /** `size` and `height` in metres; the cell gives the glow its shape. `open`: the picture of the opened thing. */
  constructor(
    path: string,
    private readonly look: { size: number; height: number; floats: boolean; open?: string },
    cell: number,
  ) {
    const { size, height } = look;
    const light = { map: derengesTextura(cell + 7), blending: AdditiveBlending, depthWrite: false };
    this.glow = new Sprite(new SpriteMaterial(light));
    // Kept small: a glow that met a wall or the floor would end in a straight line.
    this.glow.scale.setScalar(Math.min(1.7 * size, 2.1 * height, 0.7 * CELLA));
    this.picture = new Sprite(new SpriteMaterial({ map: pictureOf(path) }));
    this.inside = look.open ? pictureOf(look.open) : undefined;
    this.picture.scale.setScalar(size);
    this.group.add(this.glow, this.picture);
    this.step(0);
  }

  /** The thing rises to the eye, grows and fades. Otherwise the player would run past without seeing it vanish. */
  take(): void {
    this.taken = performance.now();
  }

  open(): void {
    this.opensAt = performance.now() + CLOSED_MS;
  }

  step(now: number): void {
    if (!this.group.visible) return;
    const { size, height, floats } = this.look;
    const { glow, picture } = this;
    const y = height + (floats ? Math.sin(now / 420) * 0.05 : 0);
    picture.position.y = glow.position.y = y;
    glow.material.opacity = this.light(now);
    if (now > this.opensAt && this.inside) {
      picture.material.map = this.inside;
      const leap = Math.min(1, (now - this.opensAt) / LEAP_MS);
      picture.scale.setScalar(size * (1 + 0.16 * Math.sin(Math.PI * leap)));
    }
    if (this.taken === undefined) return;
    const t = (now - this.taken) / TAKE_MS;
    picture.position.y = glow.position.y = MathUtils.lerp(y, SZEM, easeOut(t));
    picture.scale.setScalar(size * (1 + 0.8 * t));
    picture.material.opacity = 1 - t;
    glow.material.opacity = (1 - t) * 0.8;
    this.group.visible = t < 1;
  }

  private light(now: number): number {
    if (this.look.floats) return 0.75 + Math.sin(now / 260) * 0.2;
    return now > this.opensAt ? 1 + Math.sin(now / 340) * 0.12 : 0.7 + Math.sin(now / 340) * 0.25;
  }
}
