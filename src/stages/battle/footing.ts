import { type Object3D, Vector3 } from 'three';

/** The joints that a person may rest on, each as thick as this share of the person's height. */
const RESTS = { FootL: 0.05, FootR: 0.05, LowerLegL: 0.045, LowerLegR: 0.045, Hips: 0.09 };
/** A figure that stands this many metres above the ground is one that floats: its fall isn't corrected. */
const FLOATS = 0.05;

const point = new Vector3();

/** How far a falling person is above the ground. What hangs lower, as a club or a sword, holds nobody up. */
export class Footing {
  private readonly joints: { joint: Object3D; thick: number }[];

  /** Measures from how the figure stands now. */
  constructor(figure: Object3D, height: number) {
    this.joints = Object.entries(RESTS).flatMap(([name, share]) => {
      const joint = figure.getObjectByName(name);
      return joint ? [{ joint, thick: share * height }] : [];
    });
    if (this.gap() > FLOATS) this.joints = [];
  }

  /** Metres; below 0 in the ground. */
  gap(): number {
    const heights = this.joints.map(({ joint, thick }) => joint.getWorldPosition(point).y - thick);
    return heights.length > 0 ? Math.min(...heights) : 0;
  }
}
