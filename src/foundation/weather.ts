/** The weather as it is drawn. */
export interface WeatherConditions {
  /** Fraction of the sky. */
  cloudCover: number;
  /** Intensities from 0 to 1. */
  rain: number;
  snow: number;
  fog: boolean;
  thunder: boolean;
  /** km/h; absent, like the two below, while nothing is known of the real weather. */
  wind?: number;
  /** °C */
  temperature?: number;
  /** The weather service's code. */
  code?: number;
}
