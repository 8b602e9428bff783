import { Color, DoubleSide, MeshBasicMaterial } from 'three';

/** What falls on level ground from the sky. Seen from above, roads show their front and areas their back. */
export interface LevelLight {
  front: { value: Color };
  back: { value: Color };
}

export const levelLight = (): LevelLight => ({ front: { value: new Color() }, back: { value: new Color() } });

/** Level ground has the same light everywhere, so it is worked out once and not for every pixel. */
export function levelMaterial(light: LevelLight): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ vertexColors: true, side: DoubleSide });
  material.onBeforeCompile = (shader) => {
    Object.assign(shader.uniforms, { frontLight: light.front, backLight: light.back });
    shader.fragmentShader = shader.fragmentShader
      .replace('void main() {', 'uniform vec3 frontLight, backLight;\nvoid main() {')
      .replace(
        '#include <color_fragment>',
        '#include <color_fragment>\ndiffuseColor.rgb *= gl_FrontFacing ? frontLight : backLight;',
      );
  };
  return material;
}
