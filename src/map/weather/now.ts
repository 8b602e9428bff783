import { enabled, urlFor } from '../../foundation/client/api';
import { weatherFor } from '../../foundation/client/gamestate';
import { CONFIG } from '../../foundation/config/config';
import { isDaytime } from '../../foundation/config/helpers';
import { QS } from '../../foundation/config/switches';
import type { Daypart } from '../../foundation/config/types';
import type { WeatherConditions } from '../../foundation/weather';
import { conditionsInForce } from './inforce';
import { Weather } from './weather';

/** The weather around this player. */
export const weather = new Weather(CONFIG.weather, {
  szerver: () => (CONFIG.weather.server && enabled() ? urlFor('weather') : null),
});

let country: string | null = null;

/** The country whose season is shown, and whose weather the game server may set. */
export const weatherCountry = (): string | null => country;

export const setWeatherCountry = (code: string | null): void => void (country = code);

/** The weather to draw at this moment, and the kind that the server set, if it did. */
export function weatherNow(): { conditions: Partial<WeatherConditions>; server: string | null } {
  const forced = QS.get('weather');
  const server = forced ? null : weatherFor(country);
  return { conditions: conditionsInForce({ real: weather.conditions(), server, forced }), server };
}

const DAYPARTS: readonly string[] = ['day', 'dusk', 'night'] satisfies Daypart[];

const isDaypart = (name: string | null): name is Daypart => name !== null && DAYPARTS.includes(name);

/** The part of the day: what the page's address asks for, else by the sun, else by the clock. */
export function daypartNow(): Daypart {
  const forced = QS.get('daytime');
  if (isDaypart(forced)) return forced;
  return weather.daypart() ?? (isDaytime() ? 'day' : 'night');
}
