import { Group, Sprite, SpriteMaterial } from 'three';
import { clamp, type WorldPoint } from '../../map/earth/geo';
import type { NamePicture } from './namepicture';

/** Metres above the ground. */
export const LABEL_Y = 12;
const ORDER = 200;
const FADE_MS = 200;

/** A name at its place. */
interface ShownName {
  /** A key made of the name and its position, so that it is the same in every tile. */
  readonly spot: string;
  readonly world: WorldPoint;
  readonly picture: NamePicture;
}

class Sign extends Sprite {
  spot = '';
  picture!: NamePicture;
  wanted = false;

  constructor() {
    super(new SpriteMaterial({ depthTest: false, depthWrite: false, sizeAttenuation: false }));
    this.renderOrder = ORDER;
    // The engine treats a name as a point, and would hide it as soon as its middle leaves the screen.
    this.frustumCulled = false;
  }
}

/**
 * The names that are shown. Each fades in and out, even if its tile has been removed. Hidden names, which are most,
 * have no sign, because the engine would check each sign in every frame.
 */
export class Signs {
  readonly root = new Group();
  private readonly bySpot = new Map<string, Sign>();
  private readonly spare: Sign[] = [];
  private steppedAt = 0;

  has(spot: string): boolean {
    return this.bySpot.has(spot);
  }

  get all(): Iterable<{ readonly picture: NamePicture }> {
    return this.bySpot.values();
  }

  /** Called in each frame before `step`, for each name that shows. */
  show(name: ShownName): void {
    const sign = this.bySpot.get(name.spot) ?? this.putUp(name);
    sign.picture = name.picture;
    sign.wanted = true;
  }

  /** Called in each frame. `height` is the view's, in page pixels. Returns whether the map looks different now. */
  step(now: number, height: number): boolean {
    const part = (now - this.steppedAt) / FADE_MS;
    this.steppedAt = now;
    let changed = false;
    for (const sign of this.bySpot.values()) {
      const { material, wanted, picture } = sign;
      const opacity = clamp(material.opacity + (wanted ? part : -part), 0, 1);
      changed ||= opacity !== material.opacity || picture.texture !== material.map;
      material.opacity = opacity;
      material.map = picture.texture;
      sign.scale.set(picture.px.w / height, picture.px.h / height, 1);
      sign.wanted = false;
      if (!wanted && opacity === 0) this.takeDown(sign);
    }
    return changed;
  }

  private putUp({ spot, world }: ShownName): Sign {
    const sign = this.spare.pop() ?? new Sign();
    sign.spot = spot;
    sign.material.opacity = 0;
    sign.position.set(world.x, LABEL_Y, world.z);
    this.bySpot.set(spot, sign);
    this.root.add(sign);
    return sign;
  }

  private takeDown(sign: Sign): void {
    this.bySpot.delete(sign.spot);
    this.root.remove(sign);
    this.spare.push(sign);
  }
}
