import { CONFIG } from '../../foundation/config/config';
import { viewer } from '../../view/live';
import { infoBubble, type ShowInfo } from './bubble';
import { noteManualTurn } from './compass';
import { wireMapCredit } from './credit';
import { wireZoomButtons } from './mapbuttons';

interface Press {
  x: number;
  y: number;
  /** Milliseconds. */
  at: number;
}

const DRAG_PX = 6;
const TAP_MS = 400;

/** What the player did between pressing the map and letting it go. */
export function gestureOf(press: Press, release: Press): 'drag' | 'tap' | 'hold' {
  if (Math.hypot(release.x - press.x, release.y - press.y) > DRAG_PX) return 'drag';
  return release.at - press.at < TAP_MS ? 'tap' : 'hold';
}

const pressOf = ({ clientX: x, clientY: y, timeStamp: at }: PointerEvent): Press => ({ x, y, at });

function pick(show: ShowInfo, x: number, y: number): void {
  const view = viewer();
  const hit = view?.scene.pick(view.cam.camera, x, y, view.cam.mpp);
  show(hit?.feature, x, y);
}

/** Handles taps and drags on the map, and adds the buttons and the credit line over it. */
export function wirePicking(): void {
  wireZoomButtons();
  wireMapCredit();
  const host = viewer()?.scene.container;
  if (!host) return;
  const showInfo = CONFIG.ui.featureInfo ? infoBubble(host) : undefined;
  let press: Press | undefined;
  host.addEventListener('pointerdown', (event) => (press = pressOf(event)));
  // Called in the capture phase: a drag from a pin may end on a button, which keeps its events to itself.
  const release = (event: PointerEvent) => {
    if (!press) return;
    const gesture = gestureOf(press, pressOf(event));
    press = undefined;
    if (gesture === 'drag') noteManualTurn();
    if (gesture === 'tap' && showInfo) pick(showInfo, event.clientX, event.clientY);
  };
  addEventListener('pointerup', release, { capture: true });
}
