import { CONFIG } from '../../foundation/config/config';
import { t } from '../../foundation/text/strings';
import type { WorldPoint } from '../../map/earth/geo';
import type { TpsCamera } from '../../view/camera/camera3d';
import { distanceSq } from '../../view/camera/view';
import { viewer } from '../../view/live';
import { mapNote, noteUnderName } from '../../windows/status';
import { CountCells, poiCellM, type CountCell } from './cells';
import { Mark, Marks } from './marks';
import type { Sight } from './sight';

/** Pixels outside the screen where a count still shows. */
const MARGIN = 30;

class Count extends Mark<CountCell> {
  private n = 0;

  constructor(cell: CountCell) {
    super(cell, 'poi-count');
  }

  setNumber(n: number): void {
    if (n === this.n) return;
    this.n = n;
    this.button.textContent = `+${n}`;
  }

  /** Zooms in by one level, and at least to where the pins show. */
  tap(): void {
    const cam = viewer()?.cam;
    if (cam) cam.zoom = Math.max(Math.floor(cam.zoom) + 1, CONFIG.poi.minZoom);
  }
}

const counts = new Marks<CountCell, Count>(
  ({ key }) => key,
  (cell) => new Count(cell),
);
/** All counts, those nearest to the focus first. */
let inOrder: Count[] = [];
let cells: CountCells | undefined;
let hint: HTMLElement | undefined;

/** The squares with their counts, made anew when the places or the size change. */
function currentCells(places: readonly WorldPoint[], size: number): CountCells {
  if (cells?.places === places && cells.size === size) return cells;
  cells = new CountCells(places, size);
  counts.bind(cells.list);
  inOrder = [...counts.list];
  return cells;
}

function paintZoomHint(show: boolean): void {
  if (!hint && !show) return;
  if (!hint) {
    hint = mapNote('place-hint', {}, t('poi.zoomHint'));
    noteUnderName(hint);
  }
  if (hint.hidden === show) hint.hidden = !show;
}

/** Shows how many places lie in each square, without those that have a pin. */
export function paintPoiCounts(
  { focus, zoom }: TpsCamera,
  sight: Sight,
  places: readonly WorldPoint[],
  pinned: readonly WorldPoint[],
): void {
  const { minZoom, cluster } = CONFIG.poi;
  if (!cluster.enabled) return;
  currentCells(places, poiCellM({ minZoom, cellM: cluster.cellM }, Math.floor(zoom))).subtract(pinned);
  inOrder.sort((a, b) => distanceSq(a.item, focus) - distanceSq(b.item, focus));
  let shown = 0;
  for (const count of inOrder) {
    const left = count.item.n - count.item.pinned;
    count.showAt(left > 0 && shown < cluster.max ? sight.look(count.item, MARGIN) : undefined);
    if (!count.shown) continue;
    count.setNumber(left);
    shown += 1;
  }
  paintZoomHint(shown > 0);
}

export function hidePoiCounts(): void {
  for (const count of counts.list) count.showAt(undefined);
  paintZoomHint(false);
}
