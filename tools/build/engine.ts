import type { Plugin } from 'vite';

const SHADER = /\.glsl\.js$/;

/**
 * Imports the 3D engine from its source files, since its ready-made bundle can't be divided. This keeps the parts that
 * only the games' stages need out of the map's code.
 */
export function dividedEngine(): Plugin {
  return {
    name: 'kestrine-engine',
    apply: 'build',
    config: () => ({ resolve: { alias: [{ find: /^three$/, replacement: 'three/src/Three.js' }] } }),
    transform: {
      filter: { id: SHADER },
      handler: (code) => ({ code: withoutRemarks(code), map: null }),
    },
  };
}

/** Removes comments and indentation from a shader: minifiers don't look into strings. Its line breaks must stay. */
const withoutRemarks = (shader: string): string =>
  shader
    .replace(/\/\*(?! glsl)[\s\S]*?\*\//g, '')
    .replace(/\/\/.*$/gm, '')
    .replace(/\n\s+/g, '\n');
