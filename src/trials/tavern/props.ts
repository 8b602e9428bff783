import {
  AdditiveBlending,
  type CanvasTexture,
  CylinderGeometry,
  DoubleSide,
  Group,
  Mesh,
  MeshStandardMaterial,
  Sprite,
  SpriteMaterial,
  TorusGeometry,
} from 'three';
import { lightTexture } from '../../stages/small/light';
import { finish, makeCanvas, type Pen } from '../../view/scene/pen';

const PEWTER = { color: '#8e8577', roughness: 0.38, metalness: 0.7, side: DoubleSide };
/** Has no shine: the ale would otherwise glare in the lamp's light like a lid of pewter. */
const ALE = { color: '#6b3f1a', roughness: 1 };
const WAX = { color: '#f1e2bd', roughness: 0.6 };

/** Paints a picture for the surface of a thing. */
export function makeTexture(width: number, height: number, paint: (pen: Pen) => void): CanvasTexture {
  const pen = makeCanvas(width, height);
  paint(pen);
  const map = finish(pen);
  map.anisotropy = 8;
  return map;
}

/** Draws a fibre of wood across a whole surface; `bends`: how far it may stray on the way (twice) and at its end. */
export function fibre(pen: Pen, y: number, bends: readonly [number, number, number], random: () => number): void {
  const { width } = pen.canvas;
  const [first, second, end] = bends.map((bend) => y + bend * (random() - 0.5)) as [number, number, number];
  pen.beginPath();
  pen.moveTo(0, y);
  pen.bezierCurveTo(width / 3, first, (2 * width) / 3, second, width, end);
  pen.stroke();
}

/** A cylinder that stands on the table. */
function cylinder(top: number, bottom: number, height: number, look: MeshStandardMaterial, open = false): Mesh {
  const mesh = new Mesh(new CylinderGeometry(top, bottom, height, 28, 1, open), look);
  mesh.position.y = height / 2;
  return mesh;
}

export function tankard(x: number, z: number): Group {
  const pewter = new MeshStandardMaterial(PEWTER);
  const handle = new Mesh(new TorusGeometry(0.04, 0.009, 8, 18, Math.PI), pewter);
  handle.position.set(-0.06, 0.08, 0);
  handle.rotation.z = Math.PI / 2;
  const ale = cylinder(0.057, 0.062, 0.13, new MeshStandardMaterial(ALE));
  const made = new Group().add(cylinder(0.058, 0.064, 0.15, pewter, true), ale, handle);
  made.position.set(x, 0, z);
  return made;
}

export function candle(x: number, z: number): Group {
  const holder = cylinder(0.05, 0.055, 0.012, new MeshStandardMaterial(PEWTER));
  const made = new Group().add(holder, cylinder(0.022, 0.024, 0.11, new MeshStandardMaterial(WAX)));
  made.position.set(x, 0, z);
  return made;
}

export function flame(): Sprite {
  const map = lightTexture(64, (pen) => {
    const fire = pen.createRadialGradient(0, 0, 0, 0, 0, 0.5);
    fire.addColorStop(0, 'rgb(255 240 200)');
    fire.addColorStop(0.35, 'rgb(255 170 70 / 75%)');
    fire.addColorStop(1, 'rgb(255 120 30 / 0%)');
    pen.fillStyle = fire;
    pen.fillRect(-0.5, -0.5, 1, 1);
  });
  return new Sprite(new SpriteMaterial({ map, blending: AdditiveBlending, depthWrite: false }));
}
