import { type Object3D, Vector3 } from 'three';

/** The joints that a person may rest on, each with its thickness as a share of the person's height. */
const RESTS = { FootL: 0.05, FootR: 0.05, LowerLegL: 0.045, LowerLegR: 0.045, Hips: 0.09 };
/** A figure that stands more metres than this above the ground is a floating one, whose fall isn't corrected. */
const FLOATS = 0.05;

const point = new Vector3();

/** Measures how far a falling person is above the ground. Only joints count, not a club or a sword that hangs lower. */
export class Footing {
  private readonly joints: { joint: Object3D; thick: number }[];

  /** Expects a standing figure, to see whether it floats. */
  constructor(figure: Object3D, height: number) {
    this.joints = Object.entries(RESTS).flatMap(([name, share]) => {
      const joint = figure.getObjectByName(name);
      return joint ? [{ joint, thick: share * height }] : [];
    });
    if (this.gap() > FLOATS) this.joints = [];
  }

  /** The gap under the figure, in metres; below 0 if the figure is in the ground. */
  gap(): number {
    const heights = this.joints.map(({ joint, thick }) => joint.getWorldPosition(point).y - thick);
    return heights.length > 0 ? Math.min(...heights) : 0;
  }
}
