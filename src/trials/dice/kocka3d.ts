import {
  BoxGeometry,
  type BufferGeometry,
  CylinderGeometry,
  CircleGeometry,
  DoubleSide,
  Euler,
  Group,
  MathUtils,
  Mesh,
  MeshStandardMaterial,
  Quaternion,
  type Texture,
  TorusGeometry,
  Vector3,
} from 'three';
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js';
import { ease, easeOut } from '../../stages/small/ease';
import type { SmallStageOptions } from '../../stages/small/smallstage';
import { makeTexture } from '../tavern/props';
import { TableStage } from '../tavern/tablestage';
import { paintFace } from './faces';
import type { Dice } from './kocka';
import { faTextura } from './wood';

type Side = 'en' | 'ellen';

interface Die {
  mesh: Mesh<BufferGeometry, MeshStandardMaterial[]>;
  /** The value that the die shows, or will show once it lies still. */
  ertek: number;
  /** Where the die comes to rest. */
  rest: Vector3;
}

const EL = 0.09;
const PIHEN: Record<Side, [x: number, z: number][]> = {
  en: [
    [-0.085, 0.2],
    [0.085, 0.215],
  ],
  ellen: [
    [-0.075, -0.3],
    [0.075, -0.285],
  ],
};
/** The two places of the cup: over the opponent's dice, and at the table's edge. */
const POHAR = new Vector3(0, 0, -0.293);
const FELRE = new Vector3(0.36, 0, -0.36);
const CUP = { top: 0.135, mouth: 0.165, height: 0.22 };

const VIEW = {
  aim: new Vector3(0, 0, -0.05),
  inView: [
    new Vector3(-0.3, 0, 0.32),
    new Vector3(0.3, 0, 0.32),
    new Vector3(-0.3, 0, -0.42),
    new Vector3(0.3, 0, -0.42),
    new Vector3(0, 0.24, -0.3),
  ],
  tankard: [-0.5, -0.22] as [number, number],
  // Far enough from where the cup is set down.
  candle: [0.56, -0.46] as [number, number],
};

/** The values on the sides of a box in the order of its materials; opposite ones add up to 7. */
const LAP_SORREND = [3, 4, 1, 6, 2, 5];
const QUARTER = Math.PI / 2;
/** The rotation with which a die shows each value. */
const FOLUL: Record<number, Quaternion> = Object.fromEntries(
  Object.entries({
    1: [0, 0],
    2: [-QUARTER, 0],
    3: [0, QUARTER],
    4: [0, -QUARTER],
    5: [QUARTER, 0],
    6: [Math.PI, 0],
  }).map(([value, [x = 0, z = 0]]) => [value, new Quaternion().setFromEuler(new Euler(x, 0, z))]),
);
const UPRIGHT = new Vector3(0, 1, 0);
const MARKED = { colour: 0x7a5410, strength: 0.55 };
const { randFloat, randFloatSpread } = MathUtils;

let painted: Texture[] | undefined;
/** Painted once for all stages. */
const lapok = (): Texture[] =>
  (painted ??= LAP_SORREND.map((value) => makeTexture(128, 128, (pen) => paintFace(pen, 128, value))));

/** The rotation of a die that lies on the table and shows this value. */
const allas = (value: number, yaw: number): Quaternion =>
  new Quaternion().setFromAxisAngle(UPRIGHT, yaw).multiply(FOLUL[value] ?? new Quaternion());

function coins(): Mesh[] {
  const gold = new MeshStandardMaterial({ color: '#d6aa48', roughness: 0.35, metalness: 0.85 });
  const shape = new CylinderGeometry(0.022, 0.022, 0.005, 20);
  return [new Vector3(0.33, 0.003, 0.06), new Vector3(0.35, 0.008, 0.09), new Vector3(0.3, 0.003, 0.1)].map((place) => {
    const coin = new Mesh(shape, gold);
    coin.position.copy(place);
    coin.rotation.set(randFloatSpread(0.08), randFloat(0, 3), 0);
    return coin;
  });
}

function leatherCup(): Group {
  const leather = new MeshStandardMaterial({ color: '#5c3418', roughness: 0.78, side: DoubleSide });
  const dark = new MeshStandardMaterial({ color: '#3a1f0c', roughness: 0.7 });
  const wall = new Mesh(new CylinderGeometry(CUP.top, CUP.mouth, CUP.height, 32, 1, true), leather);
  wall.position.y = CUP.height / 2;
  const lid = new Mesh(new CircleGeometry(CUP.top, 32), leather);
  lid.position.y = CUP.height;
  const rims = [new TorusGeometry(CUP.mouth, 0.012, 10, 36), new TorusGeometry(0.139, 0.01, 10, 36)].map(
    (shape) => new Mesh(shape, dark),
  );
  for (const flat of [lid, ...rims]) flat.rotation.x = -QUARTER;
  rims.forEach((rim, i) => (rim.position.y = i === 0 ? 0.01 : 0.21));
  const cup = new Group().add(wall, lid, ...rims);
  cup.position.copy(POHAR);
  return cup;
}

/**
 * The table of the dice duel. The value of a die is known before the throw, and the die lands on it. Each throw
 * returns its duration in milliseconds.
 */
export class DiceStage extends TableStage {
  private readonly pohar = leatherCup();
  private readonly dice: Record<Side, Die[]>;

  constructor(host: HTMLElement, options: SmallStageOptions = {}) {
    super(host, options, VIEW);
    const wood = new MeshStandardMaterial({ map: faTextura(), roughness: 0.82 });
    const top = new Mesh(new BoxGeometry(1.8, 0.07, 1.4), wood);
    top.position.y = -0.035;
    this.scene.add(top, ...coins(), this.pohar);
    this.castShade(this.pohar, 0.6);
    const shape = new RoundedBoxGeometry(EL, EL, EL, 3, 0.011);
    const lay = (side: Side, values: Dice) => PIHEN[side].map((_, i) => this.makeDie(shape, side, i, values[i] ?? 1));
    this.dice = { en: lay('en', [5, 2]), ellen: lay('ellen', [2, 5]) };
  }

  private makeDie(shape: BufferGeometry, side: Side, i: number, value: number): Die {
    // Each die has its own materials, so that a mark lights only that die.
    const sides = lapok().map((map) => new MeshStandardMaterial({ map, roughness: 0.42 }));
    const [x, z] = PIHEN[side][i] ?? [0, 0];
    const die = { mesh: new Mesh(shape, sides), ertek: value, rest: new Vector3(x, EL / 2, z) };
    this.lay(die, value, 0);
    this.scene.add(die.mesh);
    this.castShade(die.mesh, 2.4 * EL);
    return die;
  }

  /** Puts a die in its place at once. */
  private lay(die: Die, value: number, scatter: number): void {
    die.ertek = value;
    die.mesh.position.copy(die.rest);
    die.mesh.position.x += randFloatSpread(2 * scatter);
    die.mesh.position.z += randFloatSpread(2 * scatter);
    die.mesh.quaternion.copy(allas(value, randFloatSpread(0.9)));
  }

  /** Lets a die fly in from `start`, or hop where it lies. */
  private gurit(die: Die, value: number, ms: number, start?: Vector3): number {
    const { mesh, rest } = die;
    const from = start ?? mesh.position.clone().setY(mesh.position.y + 0.02);
    const to = new Vector3(rest.x + randFloatSpread(0.03), rest.y, rest.z + randFloatSpread(0.03));
    const end = allas(value, randFloatSpread(0.9));
    const axis = new Vector3().randomDirection();
    const [turns, hop, bounces] = start ? [randFloat(3, 4), 0.09, 3] : [randFloat(1.6, 2.6), 0.06, 2];
    const spin = new Quaternion();
    die.ertek = value;
    return this.move(die, ms, (t) => {
      const way = easeOut(t);
      mesh.position.lerpVectors(from, to, way);
      const bounce = Math.abs(Math.sin(Math.PI * bounces * way)) * hop * (1 - way);
      mesh.position.y = MathUtils.lerp(from.y, to.y, Math.min(1, 1.6 * t)) + bounce;
      spin.setFromAxisAngle(axis, turns * 2 * Math.PI * (1 - way) ** 2);
      mesh.quaternion.multiplyQuaternions(spin, end);
    });
  }

  /** Throws those of the player's dice that `which` names. */
  dobEn(values: Dice, which: readonly number[] = [0, 1]): number {
    const times = this.dice.en.map((die, i) => {
      if (!which.includes(i)) return 0;
      const start = new Vector3(die.rest.x * 0.6 + randFloatSpread(0.1), 0.32, 0.62);
      return this.gurit(die, values[i] ?? 1, 900 + 90 * i, start);
    });
    return Math.max(...times);
  }

  /** The opponent shakes the cup and slams it down; nobody sees what lies under it. */
  dobEllen(values: Dice): number {
    this.dice.ellen.forEach((die, i) => this.lay(die, values[i] ?? 1, 0.01));
    const { pohar } = this;
    const { x, z } = pohar.position;
    return this.move(pohar, 850, (t) => {
      const shakes = t < 0.8;
      const ms = 850 * t;
      pohar.position.set(x, 0.05 * (shakes ? Math.sin(Math.min(1, t / 0.15) * QUARTER) : 1 - (t - 0.8) / 0.2), z);
      if (shakes) pohar.position.x += 0.018 * Math.sin(0.038 * ms);
      pohar.rotation.z = shakes ? 0.12 * Math.sin(0.031 * ms) : 0;
    });
  }

  private carry(to: Vector3, ms: number, height: number): number {
    const { pohar } = this;
    const from = pohar.position.clone();
    return this.move(pohar, ms, (t) => {
      const way = ease(t);
      const arc = Math.sin(Math.PI * way);
      pohar.position.lerpVectors(from, to, way);
      pohar.position.y = height * arc;
      pohar.rotation.x = -0.35 * arc;
    });
  }

  /** Lifts the cup from the opponent's dice. */
  felfed(): number {
    return this.carry(FELRE, 650, 0.32);
  }

  /** The opponent rolls these dice again, in sight. */
  ujraEllen(values: Dice, which: readonly number[]): number {
    const rolled = this.dice.ellen.filter((_, i) => which.includes(i));
    for (const die of rolled) this.gurit(die, values[this.dice.ellen.indexOf(die)] ?? 1, 750);
    return rolled.length > 0 ? 750 : 0;
  }

  /** The cup comes back for the next round. */
  ujFordulo(): number {
    this.dice.en.forEach((_, i) => this.kijelol(i, false));
    return this.carry(POHAR, 450, 0.22);
  }

  /** Marks the player's die that will be rolled again. */
  kijelol(i: number, on: boolean): void {
    for (const side of this.dice.en[i]?.mesh.material ?? []) {
      side.emissive.setHex(on ? MARKED.colour : 0);
      side.emissiveIntensity = on ? MARKED.strength : 1;
    }
  }

  /** What lies on the table, for scripts that inspect the page through the box's `_stage`. */
  allapot() {
    const values = (side: Side) => this.dice[side].map(({ ertek }) => ertek);
    return { en: values('en'), ellen: values('ellen'), pohar: this.pohar.position.y, mozog: this.mozog() };
  }
}
