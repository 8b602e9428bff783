import type { OpenedMaps } from '../../map/worker/messages';
import { signedMapUrl } from '../../map/download/mapauth';
import { viewer } from '../../view/live';
import { doors } from '../doors';
import { adoptMaps, mapClient, unionBBox } from './openmaps';
import type { Progress } from './sizes';

/** After a new map; the tiles of the view go first. */
const PLACES_AFTER_MS = 4000;

/** Downloads a country's map and opens it, also under a running game. Rejects when the old state stays. */
export async function downloadMap(code: string, onProgress: (progress: Progress) => void): Promise<OpenedMaps> {
  // Signed addresses don't live long.
  await mapClient.download(await signedMapUrl(code), code, onProgress);
  const opened = await mapClient.open();
  await adoptMaps(opened.maps);
  const running = viewer();
  if (running) {
    running.cam.bounds = unionBBox();
    running.tiles.restart();
    const { x, z } = running.scene.markerShown;
    doors.updatePlaceName(running.proj.lon(x), running.proj.lat(z), true);
    // A new edition may lack a place that the player holds.
    setTimeout(() => doors.checkVanishedPlaces(), PLACES_AFTER_MS);
  }
  return opened;
}
