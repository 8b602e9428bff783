import {
  BoxGeometry,
  CircleGeometry,
  ConeGeometry,
  CylinderGeometry,
  DoubleSide,
  Group,
  Mesh,
  MeshStandardMaterial,
  PlaneGeometry,
  RepeatWrapping,
  RingGeometry,
  TorusGeometry,
  Vector3,
} from 'three';
import { CONFIG } from '../../foundation/config/config';
import { randomBetween, rng } from '../../foundation/rng';
import { finish, makeCanvas, type Pen } from '../../view/scene/pen';
import { paintFace } from './face';
import { NUM_OUT } from './score';

/** Metres: the radii of the double ring and of the painted face, and the height of their middle above the ground. */
export const DOUBLE = 0.5;
export const FACE = DOUBLE * NUM_OUT;
export const MIDDLE = 1.42;
const STRAW = FACE + 0.05;
const THICK = 0.18;
const ROUND = 72;
/** Where the legs of the stand meet the ground; they pass behind the straw. */
export const FEET = [new Vector3(-0.62, 0, -0.05), new Vector3(0.62, 0, -0.05), new Vector3(0, 0, -0.8)];

const rough = (color: number, roughness = 0.9) => new MeshStandardMaterial({ color, roughness });

function paintStraw(): Pen {
  const pen = makeCanvas(256, 64);
  const random = rng(777);
  pen.fillStyle = '#b48a46';
  pen.fillRect(0, 0, 256, 64);
  for (let i = 0; i < 520; i++) {
    const [x, y] = [256 * random(), 64 * random()];
    pen.strokeStyle = `hsl(${40 + 25 * random()} ${45 + 25 * random()}% ${32 + 34 * random()}% / 80%)`;
    pen.lineWidth = 0.6 + 1.2 * random();
    pen.beginPath();
    pen.moveTo(x, y);
    pen.quadraticCurveTo(x + 10, y + 5 * (random() - 0.5), x + 18 + 24 * random(), y + 4 * (random() - 0.5));
    pen.stroke();
  }
  return pen;
}

/** The painted disc; the numbers are painted again once their font has loaded. */
export function makeFace(): Mesh {
  const pixels = 1024;
  const { rings } = CONFIG.enemies.target;
  const pen = makeCanvas(pixels, pixels);
  paintFace(pen, pixels, { rings });
  const map = finish(pen);
  map.anisotropy = 4;
  void document.fonts.load("700 64px 'Cinzel'").then(
    () => {
      paintFace(pen, pixels, { rings });
      map.needsUpdate = true;
    },
    () => {},
  );
  // The face glows a little, so that it can be read in front of every scenery.
  const look = new MeshStandardMaterial({ map, emissiveMap: map, emissive: 0x6a5e4c, roughness: 0.9 });
  const face = new Mesh(new CircleGeometry(FACE, 128), look);
  face.position.z = 0.004;
  return face;
}

/**
 * The disc of straw behind the face, with its origin in the middle. The stand is a separate object, since only the disc
 * trembles when an arrow strikes.
 */
export function makeDisc(): Group {
  const map = finish(paintStraw());
  map.wrapS = map.wrapT = RepeatWrapping;
  map.repeat.set(10, 1);
  const edge = new Mesh(
    new CylinderGeometry(STRAW, STRAW, THICK, ROUND, 1, true),
    new MeshStandardMaterial({ map, color: 0xd9b778, roughness: 0.95 }),
  );
  edge.rotation.x = Math.PI / 2;
  edge.position.z = -THICK / 2;
  const back = new Mesh(new CircleGeometry(STRAW, ROUND), rough(0x8a6a36));
  back.rotation.y = Math.PI;
  back.position.z = -THICK;
  const rim = new Mesh(new RingGeometry(FACE - 0.002, STRAW, ROUND), rough(0xc9a160));
  const rope = new Mesh(new TorusGeometry(STRAW, 0.022, 8, ROUND), rough(0x7a5a2c));
  rope.position.z = -0.02;
  return new Group().add(edge, back, rim, rope);
}

function beam(wood: MeshStandardMaterial, from: Vector3, to: Vector3): Mesh {
  const made = new Mesh(new BoxGeometry(0.07, 0.07, from.distanceTo(to)), wood);
  made.position.lerpVectors(from, to, 0.5);
  made.lookAt(to);
  return made;
}

export function makeStand(): Group {
  const wood = rough(0x5c3b1f, 0.85);
  const legs = FEET.map((foot) => beam(wood, foot, new Vector3(0.42 * foot.x, MIDDLE + 0.55 * FACE, -0.46)));
  const shelf = new Mesh(new BoxGeometry(1.25, 0.08, 0.2), wood);
  shelf.position.set(0, MIDDLE - STRAW - 0.04, -0.11);
  return new Group().add(...legs, shelf);
}

/** A round part of an arrow, along its length. */
function along(part: Mesh, z: number): Mesh {
  part.rotation.x = Math.PI / 2;
  part.position.z = z;
  return part;
}

/** An arrow with its point in the origin; it flew towards -z. */
export function makeArrow(): Group {
  const vanes = [0, 1, 2].map((i) => {
    const look = new MeshStandardMaterial({ color: i ? 0xf1e2bd : 0xb8402f, roughness: 0.9, side: DoubleSide });
    const vane = new Mesh(new PlaneGeometry(0.13, 0.05), look);
    vane.rotation.y = Math.PI / 2;
    vane.position.set(0, 0.03, 0.385);
    const turned = new Group().add(vane);
    turned.rotation.z = (2 * Math.PI * i) / 3;
    return turned;
  });
  return new Group().add(
    along(new Mesh(new CylinderGeometry(0.012, 0.012, 0.46, 8), rough(0xc9a46a, 0.7)), 0.23),
    along(new Mesh(new CylinderGeometry(0.012, 0.01, 0.025, 8), rough(0x2a1a0e, 0.6)), 0.465),
    along(new Mesh(new ConeGeometry(0.014, 0.04, 8), rough(0x8a8a8a, 0.4)), 0.01),
    ...vanes,
  );
}

/**
 * Tilts an arrow that sticks in the target. It flew up from the shooter, who stands in front of the middle, so its tail
 * is lower than its point, and nearer the middle. Each arrow is tilted a little differently. `nx`: how far to the right
 * of the middle it hit, as a share of the target's radius.
 */
export function lean(arrow: Group, nx: number): void {
  arrow.rotation.set(randomBetween(0.42, 0.58), -0.28 * nx + randomBetween(-0.06, 0.06), randomBetween(0, Math.PI));
}
