import { Color, type Material, Mesh, type MeshStandardMaterial, type Object3D } from 'three';

/** A material that can glow by itself. */
type Glowing = Material & Pick<MeshStandardMaterial, 'emissive' | 'emissiveIntensity'>;

const glows = (material: Material): material is Glowing => 'emissive' in material;

/** A figure's own copies of its materials: it may glow and fade, while the model that others share stays as it is. */
export class Skin {
  private readonly copies = new Map<Material, Material>();
  private flashing = { colour: new Color(), ms: 1, left: 0 };

  constructor(body: Object3D) {
    body.traverse((part) => {
      if (!(part instanceof Mesh)) return;
      const worn: Material | Material[] = part.material;
      part.material = Array.isArray(worn) ? worn.map((each) => this.copy(each)) : this.copy(worn);
    });
  }

  private copy(worn: Material): Material {
    const known = this.copies.get(worn);
    if (known) return known;
    const copy = worn.clone();
    // Transparent from the start: a later switch would need another shader, and building that would halt the finale.
    copy.transparent = true;
    copy.forceSinglePass = true;
    this.copies.set(worn, copy);
    return copy;
  }

  /** Blends the body's own light towards a colour; a `share` of 0 restores its original colour. */
  glow(colour: Color, share: number, strength: number): void {
    for (const [worn, copy] of this.copies) {
      if (!glows(worn) || !glows(copy)) continue;
      copy.emissive.lerpColors(worn.emissive, colour, share);
      copy.emissiveIntensity = worn.emissiveIntensity + strength;
    }
  }

  /** Sets the opacity; 1 is that of the original. If the body no longer `covers`, things behind it shine through. */
  fade(opacity: number, covers = true): void {
    for (const [worn, copy] of this.copies) {
      copy.opacity = worn.opacity * opacity;
      copy.depthWrite = covers && worn.depthWrite;
    }
  }

  /** Lights the body up for a moment. */
  flash(colour: number, duration: number): void {
    const ms = Math.max(1, duration);
    this.flashing = { colour: new Color(colour), ms, left: ms };
  }

  step(dt: number): void {
    const { flashing } = this;
    if (flashing.left === 0) return;
    flashing.left = Math.max(0, flashing.left - dt * 1000);
    const share = Math.min(1, (1.4 * flashing.left) / flashing.ms);
    this.glow(flashing.colour, share, 1.6 * share);
  }
}
