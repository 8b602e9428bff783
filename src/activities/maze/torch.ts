import {
  AdditiveBlending,
  CylinderGeometry,
  type Fog,
  Group,
  MathUtils,
  Mesh,
  MeshStandardMaterial,
  type PerspectiveCamera,
  PointLight,
  Sprite,
  SpriteMaterial,
} from 'three';
import { langTextura } from './textures';

const POWER = 5.5;
const OUT_MS = 800;
/** The torch sputters when less than this share is left. */
const LOW = 0.15;
const FLAME = { width: 0.16, height: 0.24 };
/** Metres from the eye to the hand. */
const REACH = 0.62;

function wood(top: number, bottom: number, length: number, y: number, look: MeshStandardMaterial): Mesh {
  const part = new Mesh(new CylinderGeometry(top, bottom, length, 8), look);
  part.position.y = y;
  return part;
}

/** The torch in the player's hand. The dark closes in as it burns down. */
export class Torch {
  /** The share of the torch that is left. */
  left = 1;
  private wentOut: number | undefined;
  private readonly hand = new Group();
  private readonly flame: Sprite;
  private readonly embers = new MeshStandardMaterial({ color: '#130a05', emissive: '#3a1400' });
  private readonly light: PointLight;

  constructor(
    camera: PerspectiveCamera,
    colour: string,
    private readonly fog: Fog,
  ) {
    this.light = new PointLight(colour, POWER, 11, 1.2);
    this.light.position.set(0.22, 0.05, -0.25);
    const glow = { map: langTextura(), blending: AdditiveBlending, depthWrite: false, fog: false };
    this.flame = new Sprite(new SpriteMaterial(glow));
    // The flame stands in the torch's head, however small it burns.
    this.flame.center.y = 0.15;
    this.flame.position.y = 0.15;
    this.hand.rotation.z = -0.18;
    this.hand.add(
      wood(0.022, 0.03, 0.42, -0.12, new MeshStandardMaterial({ color: '#2a160a', roughness: 0.9 })),
      wood(0.04, 0.03, 0.09, 0.11, this.embers),
      this.flame,
    );
    camera.add(this.hand, this.light);
  }

  /** Moves the hand into the picture, however narrow the picture is. */
  hold({ fov, aspect }: PerspectiveCamera): void {
    const half = Math.tan(MathUtils.degToRad(fov / 2));
    this.hand.position.set(Math.min(0.3, half * aspect * REACH * 0.62), -half * REACH * 0.72, -REACH);
  }

  goOut(): void {
    this.wentOut = performance.now();
  }

  private strength(now: number): number {
    const sputter = this.left < LOW ? 0.75 + 0.25 * Math.sin(now / 45) : 1;
    return (0.35 + 0.65 * this.left) * sputter;
  }

  burn(now: number): void {
    const { fog, light, flame } = this;
    const dying = this.wentOut === undefined ? 1 : Math.max(0, 1 - (now - this.wentOut) / OUT_MS);
    const strength = this.strength(now) * dying;
    const flicker = 0.9 + 0.05 * Math.sin(now / 70) + 0.04 * Math.sin(now / 23) + 0.03 * Math.sin(now / 151);
    light.intensity = POWER * strength * flicker;
    this.embers.emissiveIntensity = strength;
    light.distance = 4 + 7 * strength;
    fog.near = 0.6 + 1.2 * strength;
    fog.far = 2.5 + 8 * strength;
    flame.visible = strength > 0.02;
    flame.material.opacity = dying;
    const size = (0.55 + 0.45 * strength) * flicker;
    flame.scale.set(FLAME.width * size, FLAME.height * size * (0.95 + 0.05 * Math.sin(now / 55)), 1);
  }
}
