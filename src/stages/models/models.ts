import { Mesh, type Material, type Object3D, Texture } from 'three';
import { MeshoptDecoder } from 'three/examples/jsm/libs/meshopt_decoder.module.js';
import { GLTFLoader } from 'three/examples/jsm/loaders/GLTFLoader.js';
import { CONFIG } from '../../foundation/config/config';
import { markBroken, modelBytes } from './bytes';
import { sharedRequests } from './sharedrequests';
import type { LoadedModel } from './types';

const loader = new GLTFLoader().setMeshoptDecoder(MeshoptDecoder);

/** Parsed models by enemy, the one used last at the end. */
const mem = new Map<string, LoadedModel>();
/** When a model turned out to be missing or unreadable. */
const gone = new Map<string, number>();
const once = sharedRequests<LoadedModel | undefined>();

/** The enemy's model, or the one that stands in for it; undefined if neither can be loaded. */
export async function loadModel(id: string): Promise<LoadedModel | undefined> {
  const own = mem.get(id) ?? (await once(id, () => load(id)));
  if (own) return remember(id, own);
  const { fallback } = CONFIG.models;
  if (fallback && fallback !== id) return loadModel(fallback);
  console.warn('modell: nincs meg és nincs tartalék —', id);
  return undefined;
}

async function load(id: string): Promise<LoadedModel | undefined> {
  if (recentlyGone(id)) return undefined;
  const got = await modelBytes(id);
  if (got.gone) gone.set(id, Date.now());
  return got.buf && parse(id, got.buf);
}

const recentlyGone = (id: string) => Date.now() - (gone.get(id) ?? -Infinity) < CONFIG.models.retryMissMs;

async function parse(id: string, buf: ArrayBuffer): Promise<LoadedModel | undefined> {
  try {
    const { scene, animations } = await loader.parseAsync(buf, '');
    return { scene, animations };
  } catch (error) {
    console.warn('modell: nem értelmezhető —', id, error);
    gone.set(id, Date.now());
    markBroken(id);
    return undefined;
  }
}

/** Makes the model the one used last, and frees those that nobody used for longest. */
function remember(id: string, model: LoadedModel): LoadedModel {
  mem.delete(id);
  mem.set(id, model);
  for (const [oldest, { scene }] of mem) {
    if (mem.size <= CONFIG.models.memory) break;
    mem.delete(oldest);
    scene.traverse(free);
  }
  return model;
}

function free(part: Object3D): void {
  if (!(part instanceof Mesh)) return;
  part.geometry.dispose();
  for (const material of [part.material].flat() as Material[]) {
    for (const held of Object.values(material)) if (held instanceof Texture) held.dispose();
    material.dispose();
  }
}
