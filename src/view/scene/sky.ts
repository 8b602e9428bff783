import { Fog, type Color, type PerspectiveCamera, type Scene, type Texture } from 'three';
import type { WeatherConditions } from '../../foundation/weather';
import { clamp } from '../../map/earth/geo';
import type { Theme } from '../theme/theme3d';
import { gradientTexture } from './textures';

/** Rain and snow grey the sky by their strength, clouds only where they cover most of it. */
export function overcastGrade({ cloudCover, rain, snow }: Partial<WeatherConditions>): number {
  return clamp(Math.max(rain ?? 0, snow ?? 0, ((cloudCover ?? 0) - 0.6) / 0.4), 0, 1);
}

/** From the horizon up to the sky's top colour, in heights of the view: all the sky that the flattest view shows. */
const SKY_SPAN = 0.3;

/** The background with the fog that the land is lost in. */
export class Sky {
  readonly fog: Fog;
  /** The overcast grade that it was last painted for. */
  grade = 0;
  private gradient: Texture | null = null;

  constructor(
    private readonly scene: Scene,
    private readonly theme: Theme,
  ) {
    this.fog = new Fog(0, 100, 20_000);
    scene.fog = this.fog;
    this.paint(0);
  }

  paint(grade: number): void {
    this.grade = grade;
    this.fog.color.copy(this.color('--sky-horizon', '#25405e'));
    this.gradient?.dispose();
    this.gradient = gradientTexture(this.color('--sky-top', '#0b1220'), this.fog.color);
  }

  /** A colour of the clear sky, greyed as far as the theme has an overcast one. */
  color(name: string, fallback: string): Color {
    const clear = this.theme.varColor(name, fallback);
    const overcast = `${name}-overcast`;
    return this.theme.varRaw(overcast, '') ? clear.lerp(this.theme.varColor(overcast, '#888888'), this.grade) : clear;
  }

  /**
   * Stands the gradient on the horizon, where it has the colour of the fog: no seam shows between land and sky.
   * A view of nothing but land is only cleared, which saves it a picture as large as the screen.
   */
  place({ matrixWorld, fov }: PerspectiveCamera): void {
    if (!this.gradient) return;
    const down = matrixWorld.elements[9];
    const tanHalf = Math.tan((fov * Math.PI) / 360);
    const horizon = 0.5 + down / Math.sqrt(Math.max(1e-6, 1 - down * down)) / tanHalf / 2;
    this.scene.background = horizon < 1 ? this.gradient : this.fog.color;
    this.gradient.repeat.y = 1 / SKY_SPAN;
    this.gradient.offset.y = -horizon / SKY_SPAN;
  }
}
