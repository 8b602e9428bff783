import { enabled, urlFor } from '../../../foundation/client/api';
import { weatherFor } from '../../../foundation/client/gamestate';
import { CONFIG } from '../../../foundation/config/config';
import { QS } from '../../../foundation/config/switches';
import { Weather } from '../../../map/weather/weather';
import { viewer } from '../../../view/live';
import { startCountry } from '../../maps/openmaps';
import { conditionsInForce } from './conditions';

export const weather = new Weather(CONFIG.weather, {
  szerver: () => (CONFIG.weather.server && enabled() ? urlFor('weather') : null),
});

let country = startCountry() ?? null;

/** The country whose weather and season, as the game server sets them, hold here. */
export const weatherCountry = (): string | null => country;

export const setWeatherCountry = (code: string): void => void (country = code);

/** Gives the map the weather of this moment. */
export function applyWeatherToScene(): void {
  const scene = viewer()?.scene;
  if (!scene) return;
  const forced = QS.get('weather');
  const server = forced ? null : weatherFor(country);
  scene.container.dataset['idojarasFelulir'] = server ?? '';
  scene.setWeather(conditionsInForce({ real: weather.conditions(), server, forced }));
}
