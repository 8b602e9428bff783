import type { Projection, WorldPoint } from '../map/earth/geo';
import { setViewer, type Viewer } from '../view/live';

const flat = { unitsPerMeter: () => 1 };

/** Puts the player at this position, on a map without anything else. */
export const standAt = (position: WorldPoint, proj: Pick<Projection, 'unitsPerMeter'> = flat): void =>
  setViewer({ proj, scene: { marker: { position } } } as unknown as Viewer);

/** What every place has; this one lies at the middle of the map. */
export const spot = { name: '', lon: 19, lat: 47, x: 0, z: 0, near: true, owned: null };
