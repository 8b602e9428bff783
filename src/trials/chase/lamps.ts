import {
  AdditiveBlending,
  Color,
  CylinderGeometry,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  Quaternion,
  Sprite,
  SpriteMaterial,
  Vector3,
} from 'three';
import type { Daypart } from '../../foundation/config/types';
import { glow, lightTexture } from '../../stages/small/light';
import { PERIOD, toneAt } from './facades';
import type { StreetPlan } from './streets';

const PAPER = ['#ff9a4a', '#ffc760', '#ff6a3a', '#ffe08a'];
const CANDLE = '#ffc477';
const IRON = '#3a332c';
const POST_HEIGHT = 3.1;

/** A cylinder, as a part of a pole, a lantern or a rope. Metres. */
interface Drum {
  at: Vector3;
  size: Vector3;
  colour: string;
}

/** The lamps of one `PERIOD` of a street. By day they don't burn. */
class Lamps {
  readonly drums: Drum[] = [];
  /** The drums that glow, which no haze darkens. */
  readonly glass: Drum[] = [];
  readonly lights = new Group();
  private readonly halo = lightTexture(128, (pen) => glow(pen, 0, 0.5, { 0: 1, 0.25: 0.45, 1: 0 }));
  private readonly burns: boolean;
  private readonly tone;

  constructor(daypart: Daypart) {
    this.burns = daypart !== 'day';
    this.tone = toneAt(daypart);
  }

  private iron(x: number, y: number, z: number, width: number, height: number, depth = width): void {
    this.drums.push({ at: new Vector3(x, y, z), size: new Vector3(width, height, depth), colour: this.tone(IRON) });
  }

  private pane(colour: string, x: number, y: number, z: number, width: number, height: number): void {
    const list = this.burns ? this.glass : this.drums;
    list.push({ at: new Vector3(x, y, z), size: new Vector3(width, height, width), colour });
  }

  private shine(x: number, y: number, z: number, size: number, color = CANDLE): void {
    if (!this.burns) return;
    const look = { map: this.halo, color, blending: AdditiveBlending, depthWrite: false, fog: false, opacity: 0.8 };
    const light = new Sprite(new SpriteMaterial(look));
    light.position.set(x, y, z);
    light.scale.setScalar(size);
    this.lights.add(light);
  }

  /** A patch of light on the road. */
  private pool(x: number, z: number, size: number): void {
    if (!this.burns) return;
    const look = { map: this.halo, color: CANDLE, blending: AdditiveBlending, depthWrite: false, transparent: true };
    const spot = new Mesh(new PlaneGeometry(size, 1.3 * size), new MeshBasicMaterial({ ...look, opacity: 0.3 }));
    spot.rotation.x = -Math.PI / 2;
    spot.position.set(x, 0.02, z);
    this.lights.add(spot);
  }

  lantern(x: number, y: number, z: number): void {
    this.pane(this.burns ? '#fff0c8' : '#d9d6b8', x, y, z, 0.2, 0.3);
    this.iron(x, y + 0.18, z, 0.32, 0.07);
    this.iron(x, y - 0.17, z, 0.24, 0.05);
    this.shine(x, y, z, 1.6);
    this.pool(0.7 * x, z, 3.8);
  }

  post(x: number, z: number): void {
    this.iron(x, POST_HEIGHT / 2, z, 0.09, POST_HEIGHT);
    this.iron(x, 0.2, z, 0.24, 0.4);
    this.lantern(x, POST_HEIGHT + 0.2, z);
  }

  /** Paper lanterns on a rope from house to house. */
  garland(half: number, z: number): void {
    this.iron(0, 4.75, z, 2 * half, 0.02, 0.02);
    for (const [i, k] of [0.125, 0.375, 0.625, 0.875].entries()) {
      const colour = PAPER[(z + i) % PAPER.length] ?? CANDLE;
      const [x, y] = [(2 * k - 1) * (half - 0.6), 4.55 - 1.4 * k * (1 - k)];
      this.pane(colour, x, y, z, 0.34, 0.14);
      this.pane(colour, x, y, z, 0.24, 0.28);
      this.shine(x, y, z, 0.95, colour);
    }
    this.pool(0, z, 3.4);
  }
}

function hang(lamps: Lamps, { half, lamps: kind, lampX = half - 0.55 }: StreetPlan): void {
  if (kind === 'lampions') for (let z = 3; z < PERIOD; z += 6) lamps.garland(half, z);
  if (kind === 'posts') for (let z = 3, x = lampX; z < PERIOD; z += 6, x = -x) lamps.post(x, z);
  if (kind === 'quayside') for (const z of [3, 15]) lamps.post(-lampX, z);
  if (kind === 'lanterns')
    for (const [x, z] of [[half - 0.2, 5] as const, [0.2 - half, 17] as const]) lamps.lantern(x, 3.1, z);
}

function build(drums: readonly Drum[], starts: readonly number[], fog: boolean): InstancedMesh {
  const shape = new CylinderGeometry(0.5, 0.5, 1, 8);
  const made = new InstancedMesh(shape, new MeshBasicMaterial({ fog }), drums.length * starts.length);
  const [place, middle, upright, colour] = [new Matrix4(), new Vector3(), new Quaternion(), new Color()];
  for (const [i, start] of starts.entries()) {
    for (const [k, drum] of drums.entries()) {
      middle.copy(drum.at).z += start;
      made.setMatrixAt(i * drums.length + k, place.compose(middle, upright, drum.size));
      made.setColorAt(i * drums.length + k, colour.set(drum.colour));
    }
  }
  return made;
}

/** Lights a street from one end to the other. Its lamps repeat with each `PERIOD`. */
export function lightStreet(plan: StreetPlan, daypart: Daypart, from: number, to: number): Group {
  const lamps = new Lamps(daypart);
  hang(lamps, plan);
  const starts = Array.from({ length: Math.ceil((to - from) / PERIOD) }, (_, i) => from + i * PERIOD);
  const lights = starts.map((start) => {
    const copy = lamps.lights.clone();
    copy.position.z = start;
    return copy;
  });
  return new Group().add(build(lamps.drums, starts, true), build(lamps.glass, starts, false), ...lights);
}
