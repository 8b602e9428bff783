import { CanvasTexture, LinearFilter, SRGBColorSpace, Texture } from 'three';
import { daypartNow } from '../../map/weather/now';
import { kepBe } from '../flat/pictures';
import { atHour, paint, paintFloor } from './paint';
import { sceneryUrl } from './pictures';
import { CATEGORIES, LIGHTS, type SceneryCategory, type SceneryDef } from './sceneries';
import type { SceneryRecord } from './types';

const records = new Map<string, SceneryRecord>();

const isCategory = (name: string): name is SceneryCategory => Object.hasOwn(CATEGORIES, name);

/** Sets up a texture that needs no mipmaps: a backdrop fills the view, and a floor has only soft shades. */
function asPicture<T extends Texture>(texture: T): T {
  texture.colorSpace = SRGBColorSpace;
  texture.generateMipmaps = false;
  texture.minFilter = LinearFilter;
  return texture;
}

/** Replaces the drawn picture with the first painted one that loads. If none does, the drawn one stays. */
async function loadPainted(record: SceneryRecord, horizon: number, urls: Iterable<string>): Promise<void> {
  for (const url of urls) {
    const image = await kepBe(url);
    if (!image) continue;
    // A new texture: one that is on the graphics card can't change its size.
    const painted = asPicture(new Texture(image));
    painted.userData = { festett: true, fokusz: horizon, url };
    painted.needsUpdate = true;
    record.background.dispose();
    record.background = painted;
    return;
  }
}

/** A scenery of the `wanted` category for this part of the day: the one that `variant` names, else a random one. */
export function backdropFor(wanted = '', variant?: number): SceneryRecord {
  const category = isCategory(wanted) ? wanted : 'culture';
  const sceneries: readonly SceneryDef[] = CATEGORIES[category];
  const index = variant !== undefined && variant in sceneries ? variant : Math.floor(Math.random() * sceneries.length);
  const daypart = daypartNow();
  const key = `${category}/${index}/${daypart}`;
  const def = atHour(sceneries[index] as SceneryDef, daypart);
  const record: SceneryRecord = records.get(key) ?? {
    category,
    variant: index,
    name: def.name,
    daypart,
    background: asPicture(new CanvasTexture(paint(def).canvas)),
    floor: asPicture(new CanvasTexture(paintFloor(def.floor).canvas)),
    clear: def.bottom,
    key: def.key ?? LIGHTS[category].key,
    hemi: def.hemi ?? LIGHTS[category].hemi,
    rim: def.glow,
  };
  records.set(key, record);
  // A picture that failed to load in this light is requested again by the next stage.
  const url = sceneryUrl(def.scene, daypart);
  if (!def.street && record.background.userData['url'] !== url) {
    void loadPainted(record, def.horizon, new Set([url, sceneryUrl(def.scene)]));
  }
  return record;
}
