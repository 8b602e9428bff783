import { CONFIG } from '../../foundation/config/config';
import { element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { viewer } from '../../view/live';
import { setYawShortest } from './compass';
import './mapbuttons.css';

/** Brings the camera back behind the player, north up. */
function recenter(): void {
  const view = viewer();
  if (!view) return;
  const { cam, scene } = view;
  cam.followTarget = { x: scene.markerShown.x, z: scene.markerShown.z };
  cam.follow = true;
  setYawShortest(0);
  cam.setPitchDeg(CONFIG.view.pitchDeg);
}

function button(id: string, title: TextKey, content: Node | string, click: () => void): HTMLButtonElement {
  return element('button', { id, attributes: { type: 'button', title: t(title) }, on: { click } }, content);
}

/** Puts the buttons of the view on the map. */
export function wireZoomButtons(): void {
  if (!CONFIG.ui.zoomButtons) return;
  const cross = element('img', { attributes: { src: 'icons/ui/celkereszt.webp', alt: '', draggable: 'false' } });
  document.body.append(
    element(
      'div',
      { id: 'hud-zoom-buttons' },
      button('zoom-in', 'hud.zoomIn', '+', () => viewer()?.cam.zoomBy(1)),
      button('zoom-out', 'hud.zoomOut', '−', () => viewer()?.cam.zoomBy(-1)),
      button('view-center', 'hud.recenter', cross, recenter),
    ),
  );
}
