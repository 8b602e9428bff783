import { DataTexture, Sprite, SpriteMaterial } from 'three';
import type { MapScene } from '../../view/scene/scene3d';

/**
 * Keeps the shader of the map's names alive. The engine drops a shader with the last material that uses it, and
 * building it again would hold the map up whenever the names come back.
 */
export function keepNamesReady({ scene }: MapScene): void {
  const material = new SpriteMaterial({ map: new DataTexture(), sizeAttenuation: false, opacity: 0 });
  const unseen = new Sprite(material);
  unseen.frustumCulled = false;
  // Drawn once, behind the intro fog.
  unseen.onAfterRender = () => void (unseen.visible = false);
  scene.add(unseen);
}
