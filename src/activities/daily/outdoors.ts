import { t, type TextKey } from '../../foundation/text/strings';
import type { DayStatus } from '../../foundation/day';
import { poiKey } from '../../game/chronicle/key';
import { weatherNow } from '../../map/weather/now';
import { helyKozel } from '../../places/near';
import type { DailyActivity } from './bar';

interface Work {
  id: string;
  /** Prefix of its text keys. */
  name: 'wood' | 'harvest' | 'handcar';
  icon: string;
  /** Whether places of this type offer the work. */
  isWorkplace: (type: string) => boolean;
  allapot: (place: string) => DayStatus;
  /** The text that says for how long a place is closed after a failure. */
  closed?: TextKey;
  csakKozelrol: () => boolean;
  screen: DailyActivity['screen'];
}

/** Work in the open air, once a day at each place, and never in a thunderstorm. */
export const outdoorWork = ({
  id,
  name,
  icon,
  isWorkplace,
  allapot,
  closed,
  csakKozelrol,
  screen,
}: Work): DailyActivity => ({
  id,
  isOfferedAt: ({ type }) => isWorkplace(type),
  icon,
  enter: `${name}.enter`,
  remoteAsk: () => `${name}.remoteAsk`,
  hindrance(place) {
    const status = allapot(poiKey(place));
    if (status.allapot === 'kesz') return t(`${name}.done`);
    if (status.allapot === 'zarva' && closed) return t(closed, { n: status.perc });
    if (weatherNow().conditions.thunder) return t(`${name}.storm`);
    return csakKozelrol() && !helyKozel(place) ? t(`${name}.goThere`) : undefined;
  },
  screen,
});
