import { Color, Fog, Mesh, PlaneGeometry, type PerspectiveCamera, type Scene, ShaderMaterial } from 'three';
import type { WeatherConditions } from '../../foundation/weather';
import { clamp } from '../../map/earth/geo';
import type { Theme } from '../theme/theme3d';

/**
 * How overcast the sky looks, from 0 to 1. Rain and snow count by their strength, clouds only if they cover most of the
 * sky.
 */
export function overcastGrade({ cloudCover, rain, snow }: Partial<WeatherConditions>): number {
  return clamp(Math.max(rain ?? 0, snow ?? 0, ((cloudCover ?? 0) - 0.6) / 0.4), 0, 1);
}

/**
 * The sky's height above the end of the land, as a share of the view's height. Half is enough, since the land always
 * ends above the middle.
 */
const SKY_SPAN = 0.5;

const VERTEX = `
varying float up;
void main() {
  up = uv.y;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

/** The top colour fills the upper fifth. Below, it blends into the fog's, fastest just above the land. */
const FRAGMENT = `
uniform vec3 top, middle, bottom;
varying float up;
void main() {
  vec3 high = mix(middle, top, min((up - 0.28) / 0.52, 1.0));
  gl_FragColor = vec4(up < 0.28 ? mix(bottom, middle, up / 0.28) : high, 1.0);
}`;

/** The fog that hides the end of the land, and the sky: an upright plane where the fog hides everything. */
export class Sky {
  readonly fog = new Fog(0, 100, 20_000);
  /** The overcast grade for which the sky was last painted. */
  grade = 0;
  /** In sRGB, ready for the screen. */
  private readonly shades = {
    top: { value: new Color() },
    middle: { value: new Color() },
    bottom: { value: new Color() },
  };
  /**
   * A shader of its own, since the map's first picture waits for it and the engine's materials take longer to prepare.
   */
  private readonly material = new ShaderMaterial({
    uniforms: this.shades,
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
  });
  /** The plane's lower edge is at y = 0. */
  private readonly plane = new Mesh(new PlaneGeometry().translate(0, 0.5, 0), this.material);

  constructor(
    scene: Scene,
    private readonly theme: Theme,
  ) {
    scene.fog = this.fog;
    scene.background = this.fog.color;
    this.plane.matrixAutoUpdate = false;
    // After the land, which covers most of the view.
    this.plane.renderOrder = 50;
    scene.add(this.plane);
    this.paint(0);
  }

  paint(grade: number): void {
    this.grade = grade;
    this.fog.color.copy(this.color('--sky-horizon', '#25405e'));
    const { top, middle, bottom } = this.shades;
    const [high, low] = [this.color('--sky-top', '#0b1220'), this.fog.color];
    top.value.copy(high).convertLinearToSRGB();
    middle.value.lerpColors(high, low, 0.6).convertLinearToSRGB();
    bottom.value.copy(low).convertLinearToSRGB();
  }

  /** A colour of the sky: the clear one, mixed by `grade` with the overcast one if the theme has it. */
  color(name: string, fallback: string): Color {
    const clear = this.theme.varColor(name, fallback);
    const overcast = `${name}-overcast`;
    return this.theme.varRaw(overcast, '') ? clear.lerp(this.theme.varColor(overcast, '#888888'), this.grade) : clear;
  }

  /** Places the sky's lower edge where the fog hides the ground. */
  place({ matrixWorld, fov, aspect }: PerspectiveCamera): void {
    const { elements } = matrixWorld;
    // Just before the camera's far plane, which lies where the fog hides everything.
    const depth = 0.999 * this.fog.far;
    const height = 2 * depth * Math.tan((fov * Math.PI) / 360);
    // The height of the ground at that depth, measured from the middle of the view.
    const line = (elements[9] * depth - elements[13]) / elements[5];
    this.plane.matrix
      .makeScale(height * aspect, height * SKY_SPAN, 1)
      .setPosition(0, line, -depth)
      .premultiply(matrixWorld);
  }
}
