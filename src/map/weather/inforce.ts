import { conditionsFor, type WeatherKind } from '../../foundation/client/gamestate';
import type { WeatherConditions } from '../../foundation/weather';

const DRY = { rain: 0, snow: 0, fog: false, thunder: false, wind: 14 };

/** The kinds of weather that the page's address may ask for. */
const FORCED = new Map<string, Partial<WeatherConditions>>([
  ['rain', { ...DRY, rain: 0.85 }],
  ['storm', { ...DRY, rain: 1, thunder: true }],
  ['snow', { ...DRY, snow: 0.85, wind: 6 }],
  ['fog', { ...DRY, fog: true, wind: 3 }],
  ['clear', { ...DRY, wind: 5 }],
]);

export interface WeatherSources {
  real: WeatherConditions;
  /** The server's weather for the country. */
  server: WeatherKind | null;
  /** What the page's address asks for. Even an unknown name switches the server's weather off. */
  forced: string | null;
}

/** The weather to draw: the address's, else the server's, else the real one. */
export function conditionsInForce({ real, server, forced }: WeatherSources): Partial<WeatherConditions> {
  return forced ? (FORCED.get(forced) ?? real) : conditionsFor(server, real);
}
