import { CONFIG } from '../../foundation/config/config';
import { button, element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { viewer } from '../../view/live';
import { setYawShortest } from './compass';
import { picture } from '../../windows/pictures';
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

const mapButton = (id: string, title: TextKey, sign: Node | string, press: () => void): HTMLButtonElement =>
  button(sign, press, { id, attributes: { title: t(title) } });

/** Adds the buttons for zooming and for going back to the player. */
export function wireZoomButtons(): void {
  if (!CONFIG.ui.zoomButtons) return;
  document.body.append(
    element(
      'div',
      { id: 'hud-zoom-buttons' },
      mapButton('zoom-in', 'hud.zoomIn', '+', () => viewer()?.cam.zoomBy(1)),
      mapButton('zoom-out', 'hud.zoomOut', '−', () => viewer()?.cam.zoomBy(-1)),
      mapButton('view-center', 'hud.recenter', picture('ui/celkereszt.webp'), recenter),
    ),
  );
}
