import { AdditiveBlending, type Scene, Sprite, SpriteMaterial, type SpriteMaterialParameters } from 'three';

/** A small light that faces the camera. It is free while its sprite is hidden. */
export interface Mote {
  sprite: Sprite;
  /** Its age and its whole life, in seconds. */
  t: number;
  life: number;
}

/** Lights that are used again and again, since creating one in the middle of a blow would cost a frame. */
export class SpritePool<Traits extends object> {
  readonly items: (Mote & Traits)[] = [];

  constructor(
    private readonly scene: Scene,
    private readonly look: SpriteMaterialParameters,
    /** Pools with a higher order are drawn over those with a lower one. */
    private readonly order: number,
  ) {}

  /** Takes a free light, still dark; nothing when all of `limit` are in use. */
  take(limit: number, life: number, traits: Traits): (Mote & Traits) | undefined {
    const item = this.items.find(({ sprite }) => !sprite.visible) ?? this.make(limit, traits);
    if (!item) return undefined;
    Object.assign(item, traits, { t: 0, life });
    item.sprite.material.opacity = 0;
    item.sprite.visible = true;
    return item;
  }

  private make(limit: number, traits: Traits): (Mote & Traits) | undefined {
    if (this.items.length >= limit) return undefined;
    const look = { blending: AdditiveBlending, depthWrite: false, transparent: true, ...this.look };
    const sprite = new Sprite(new SpriteMaterial(look));
    sprite.renderOrder = this.order;
    this.scene.add(sprite);
    const item = { sprite, t: 0, life: 1, ...traits };
    this.items.push(item);
    return item;
  }

  /** Ages the lights in use; `move` gets the share of a light's life that is over. */
  step(dt: number, move: (item: Mote & Traits, age: number) => void): void {
    for (const item of this.items) {
      if (!item.sprite.visible) continue;
      item.t += dt;
      if (item.t >= item.life) item.sprite.visible = false;
      else move(item, item.t / item.life);
    }
  }
}
