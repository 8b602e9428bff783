/** The weather as it is drawn. */
export interface WeatherConditions {
  /** Fraction of the sky. */
  cloudCover: number;
  /** Intensities from 0 to 1. */
  rain: number;
  snow: number;
  fog: boolean;
  thunder: boolean;
  /** In km/h. Absent, like the two below, while the real weather is unknown. */
  wind?: number;
  /** °C */
  temperature?: number;
  /** The weather service's code. */
  code?: number;
}
