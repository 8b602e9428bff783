import { setViewer, type Viewer } from '../view/live';

/** Puts the player there on a map without anything else. */
export const standAt = (position: { x: number; z: number }): void =>
  setViewer({ scene: { marker: { position } } } as unknown as Viewer);

/** What every place has; this one lies at the middle of the map. */
export const spot = { name: '', lon: 19, lat: 47, x: 0, z: 0, near: true, owned: null };
