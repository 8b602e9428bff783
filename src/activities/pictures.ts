/*
 * Gathers every picture address that the activities' settings and the lands name into one list
 * without duplicates. Backdrops, shores and the handcar's lands are expanded into one address per
 * daypart, while trees, tools and maze surfaces are listed as they stand.
 */
import { CONFIG } from '../foundation/config/config';
import type { Daypart } from '../foundation/config/types';
import { inLight } from '../stages/scenery/pictures';
import { LAND_URLS } from './foraging/lands';

const DAYPARTS: readonly Daypart[] = ['day', 'dusk', 'night'];

const inAllLights = (path: string) => DAYPARTS.map((daypart) => inLight(path, daypart));

/** The addresses of the activities' landscapes, of what stands in them, and of the maze's surfaces, each once. */
export function activityPictures(): string[] {
  const { woodcut, harvest, fishing, handcar, maze } = CONFIG;
  const { korkep, tajak, csille, kellek } = handcar.art;
  // The backdrop is split off because it alone needs an address per daypart; a new key in this art
  // lands in `wood` and is listed once.
  const { hatter: glade, ...wood } = woodcut.art;
  const { hatter: field, ...reaping } = harvest.art;
  const { uszo, ...shores } = fishing.art;
  const { ajto, ...vaults } = maze.art;
  return [
    ...new Set([
      ...[glade, field, ...Object.values(shores)].flatMap(inAllLights),
      ...Object.values(wood),
      ...Object.values(reaping),
      uszo,
      ...Object.values(LAND_URLS).flatMap((land) => DAYPARTS.map(land)),
      ...Object.keys(tajak).flatMap((land) => inAllLights(`${korkep}-${land}`)),
      csille,
      ...Object.values(kellek),
      ajto,
      ...Object.values(vaults).flatMap(({ fal, disz, padlo }) => [fal, ...disz, padlo]),
    ]),
  ];
}
