import { CONFIG } from '../../foundation/config/config';
import type { WaterKind } from '../../foundation/config/config.activities';
import type { FishItem } from '../../foundation/config/config.items';
import { t } from '../../foundation/text/strings';
import { iconUrl } from '../../game/bag/inventory';
import { poiKey } from '../../game/chronicle/key';
import { helyKozel } from '../../places/near';
import { lazyPart } from '../../windows/part';
import type { DailyActivity } from '../daily/bar';
import { maradt, viz } from './horgaszat';

const fishingIn = (water: WaterKind, fish: FishItem): DailyActivity => ({
  id: 'horgaszat',
  isOfferedAt: (place) => viz(place.type) === water,
  icon: iconUrl(fish),
  enter: 'fish.enter',
  remoteAsk: () => 'fish.remoteAsk',
  hindrance(place) {
    if (maradt(poiKey(place)) === 0) return t('fish.done');
    return CONFIG.fishing.csakKozelrol && !helyKozel(place) ? t('fish.goThere') : undefined;
  },
  screen: lazyPart(async () => (await import('./angling')).fishingScreen(water)),
});

/** Lakes and wetlands each have their own kinds of fish. */
export const fishing: readonly DailyActivity[] = [fishingIn('to', 'ponty'), fishingIn('mocsar', 'compo')];
