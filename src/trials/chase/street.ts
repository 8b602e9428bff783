import {
  AdditiveBlending,
  BoxGeometry,
  DoubleSide,
  Fog,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  RepeatWrapping,
  type Scene,
  SphereGeometry,
  Sprite,
  SpriteMaterial,
  type Texture,
} from 'three';
import type { Daypart } from '../../foundation/config/types';
import type { SceneryRecord } from '../../stages/scenery/types';
import { glow, lightTexture } from '../../stages/small/light';
import { finish, type Pen } from '../../view/scene/pen';
import {
  FACADE_HEIGHT,
  paintHouses,
  paintRailing,
  paintRoad,
  PERIOD,
  RAILING_HEIGHT,
  ROAD_TILE,
  toneAt,
} from './facades';
import { paintSkyline } from './skyline';
import { type Side, type StreetPlan, STREETS } from './streets';

/** Metres of street, with as much behind the runner as the first look at its face needs. */
const LENGTH = 8 * PERIOD;
const BEHIND = 2.5 * PERIOD;
/** Where the haze begins and ends, by the hour. */
const HAZE: Record<Daypart, readonly [from: number, to: number]> = { day: [14, 62], dusk: [11, 50], night: [9, 40] };
const SKYLINE = { size: 46, distance: 60 };
const WATER: Record<Daypart, string> = { day: '#6f9aa0', dusk: '#7a6470', night: '#16263a' };
const LAMPIONS = ['#ff9a4a', '#ffc760', '#ff6a3a', '#ffe08a'];
const CANDLE = '#ffc477';

function repeated(pen: Pen, across: number, up = 1): Texture {
  const map = finish(pen);
  map.wrapS = map.wrapT = RepeatWrapping;
  map.repeat.set(across, up);
  // Seen along its length, it would blur a few steps away.
  map.anisotropy = 8;
  return map;
}

const flat = (width: number, length: number, y: number, look: MeshBasicMaterial): Mesh => {
  const plane = new Mesh(new PlaneGeometry(width, length), look);
  plane.rotation.x = -Math.PI / 2;
  plane.position.set(0, y, LENGTH / 2 - BEHIND);
  return plane;
};

/** A street that runs towards whoever looks down it. All that stands on it is one thing, so that it moves as one. */
export class Street {
  private readonly moving = new Group();
  private readonly plan: StreetPlan;
  private readonly daypart: Daypart;
  private readonly fog: Fog;

  constructor(scene: Scene, { variant, daypart, clear }: SceneryRecord, eye: number) {
    this.plan = STREETS[variant] ?? (STREETS[0] as StreetPlan);
    this.daypart = daypart;
    this.fog = new Fog(clear, ...HAZE[daypart]);
    scene.fog = this.fog;
    const { half, left, right, road } = this.plan;
    const cobbles = repeated(paintRoad(road, daypart), (2 * half) / ROAD_TILE, LENGTH / ROAD_TILE);
    this.moving.add(
      flat(2 * half, LENGTH, 0, new MeshBasicMaterial({ map: cobbles })),
      this.side(left, 1),
      this.side(right, -1),
    );
    this.light();
    scene.add(this.moving, ...this.ends(variant, eye));
    if (right === 'quay') scene.add(this.river());
  }

  /** Metres to either side that a camera may stand aside. */
  get room(): number {
    return this.plan.half - 0.8;
  }

  /** Shows the street after so many metres of running. */
  run(metres: number): void {
    this.moving.position.z = -(metres % PERIOD);
  }

  /** Closes the haze around who escapes: 0 is as it was, 1 the thickest. */
  thicken(share: number): void {
    const [from, to] = HAZE[this.daypart];
    this.fog.near = from * (1 - 0.6 * share);
    this.fog.far = to * (1 - 0.55 * share);
  }

  /** Seen down the street, `1` is the left. */
  private side(kind: Side, hand: 1 | -1): Mesh {
    const { plan, daypart } = this;
    const isQuay = kind === 'quay';
    const height = isQuay ? RAILING_HEIGHT : FACADE_HEIGHT;
    const pen = isQuay ? paintRailing(daypart) : paintHouses(plan, kind, daypart, hand === 1 ? 11 : 28);
    const map = repeated(pen, LENGTH / PERIOD);
    const wall = new Mesh(
      new PlaneGeometry(LENGTH, height),
      new MeshBasicMaterial({ map, alphaTest: 0.5, side: DoubleSide }),
    );
    wall.rotation.y = (-hand * Math.PI) / 2;
    wall.position.set(hand * plan.half, height / 2, LENGTH / 2 - BEHIND);
    return wall;
  }

  private ends(variant: number, eye: number): Mesh[] {
    const map = finish(paintSkyline(variant, this.daypart));
    const look = new MeshBasicMaterial({ map, transparent: true, depthWrite: false, fog: false });
    const { size, distance } = SKYLINE;
    return [distance, -distance].map((z) => {
      const end = new Mesh(new PlaneGeometry(size, size), look);
      end.position.set(0, eye, z);
      if (z > 0) end.rotation.y = Math.PI;
      return end;
    });
  }

  private river(): Mesh {
    const water = flat(90, LENGTH, -1.4, new MeshBasicMaterial({ color: WATER[this.daypart] }));
    water.position.x = -this.plan.half - 45;
    return water;
  }

  /** Sets the lamps of one length of street, and repeats them. */
  private light(): void {
    const { plan, daypart } = this;
    const { half, lamps, lampX = half - 0.55 } = plan;
    const kit = new LampKit(daypart);
    const bay = new Group();
    const at = (z: number, ...parts: Object3D[]) => {
      const row = new Group().add(...parts);
      row.position.z = z;
      bay.add(row);
    };
    if (lamps === 'lampions') for (let z = 3; z < PERIOD; z += 6) at(z, ...kit.garland(half, z));
    if (lamps === 'lanterns') {
      at(5, ...kit.lantern(half - 0.2, 3.1));
      at(17, ...kit.lantern(0.2 - half, 3.1));
    }
    if (lamps === 'posts') for (let z = 3, x = lampX; z < PERIOD; z += 6, x = -x) at(z, ...kit.post(x));
    if (lamps === 'quayside') for (const z of [3, 15]) at(z, ...kit.post(-lampX));
    for (let z = -BEHIND; z < LENGTH - BEHIND; z += PERIOD) {
      const copy = bay.clone();
      copy.position.z = z;
      this.moving.add(copy);
    }
  }
}

/** The parts of street lamps. By day they don't burn. */
class LampKit {
  private readonly iron: MeshBasicMaterial;
  private readonly glass: MeshBasicMaterial;
  private readonly halo = lightTexture(128, (pen) => glow(pen, 0, 0.5, { 0: 1, 0.25: 0.45, 1: 0 }));
  private readonly burns: boolean;

  constructor(private readonly daypart: Daypart) {
    this.burns = daypart !== 'day';
    const tone = toneAt(daypart);
    this.iron = new MeshBasicMaterial({ color: tone('#3a332c') });
    this.glass = new MeshBasicMaterial({ color: this.burns ? '#fff0c8' : '#d9d6b8' });
  }

  private box(look: MeshBasicMaterial, x: number, y: number, width: number, height: number, depth = width): Mesh {
    const part = new Mesh(new BoxGeometry(width, height, depth), look);
    part.position.set(x, y, 0);
    return part;
  }

  private shine(x: number, y: number, size: number, color = CANDLE): Sprite[] {
    if (!this.burns) return [];
    const look = { map: this.halo, color, blending: AdditiveBlending, depthWrite: false, fog: false, opacity: 0.8 };
    const light = new Sprite(new SpriteMaterial(look));
    light.position.set(x, y, 0);
    light.scale.setScalar(size);
    return [light];
  }

  /** Light on the road. */
  private pool(x: number, size: number): Mesh[] {
    if (!this.burns) return [];
    const look = { map: this.halo, color: CANDLE, blending: AdditiveBlending, depthWrite: false, transparent: true };
    const spot = new Mesh(new PlaneGeometry(size, 1.3 * size), new MeshBasicMaterial({ ...look, opacity: 0.3 }));
    spot.rotation.x = -Math.PI / 2;
    spot.position.set(x, 0.02, 0);
    return [spot];
  }

  lantern(x: number, y: number): Object3D[] {
    return [
      this.box(this.glass, x, y, 0.2, 0.3),
      this.box(this.iron, x, y + 0.18, 0.3, 0.07),
      this.box(this.iron, x, y - 0.17, 0.24, 0.05),
      ...this.shine(x, y, 1.6),
      ...this.pool(0.7 * x, 3.8),
    ];
  }

  post(x: number): Object3D[] {
    const height = 3.1;
    return [
      this.box(this.iron, x, height / 2, 0.09, height),
      this.box(this.iron, x, 0.2, 0.24, 0.4),
      ...this.lantern(x, height + 0.2),
    ];
  }

  /** Paper lanterns on a rope from house to house. */
  garland(half: number, seed: number): Object3D[] {
    const rope = this.box(this.iron, 0, 4.75, 2 * half, 0.02);
    const tone = toneAt(this.daypart);
    const lights = [0.125, 0.375, 0.625, 0.875].flatMap((k, i) => {
      const colour = LAMPIONS[(seed + i) % LAMPIONS.length] ?? CANDLE;
      const [x, y] = [(2 * k - 1) * (half - 0.6), 4.55 - 1.4 * k * (1 - k)];
      const paper = new MeshBasicMaterial({ color: this.burns ? colour : tone(colour, 0.9) });
      const ball = new Mesh(new SphereGeometry(0.17, 12, 10), paper);
      ball.position.set(x, y, 0);
      return [ball, ...this.shine(x, y, 0.95, colour)];
    });
    return [rope, ...lights, ...this.pool(0, 3.4)];
  }
}
