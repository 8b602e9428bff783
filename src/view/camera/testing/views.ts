import { Projection } from '../../../map/earth/geo';
import type { View } from '../view';

/** A view of the equator on a screen of 500 × 1000 pixels, without a page. */
export function viewOf(changes: Partial<View> = {}): View {
  return {
    proj: new Projection(0, 0),
    minZoom: 15,
    maxZoom: 19,
    minPitch: 0.2,
    maxPitch: 1.5,
    bounds: null,
    tanHalf: Math.tan((27.5 * Math.PI) / 180),
    w: 500,
    h: 1000,
    focus: { x: 0, z: 0 },
    focusT: { x: 0, z: 0 },
    yaw: 0,
    yawT: 0,
    pitch: 1,
    pitchT: 1,
    dist: 1500,
    distT: 1500,
    follow: false,
    followTarget: { x: 0, z: 0 },
    ...changes,
  };
}
