import type { ScreenRun } from '../../places/card/run';
import type { ScreenEllipse } from './orbit';

/** Tracks the ellipse that the middle `share` of a flat picture covers on its box, so that no frame has to measure. */
export function flatMark(
  run: ScreenRun,
  box: HTMLElement,
  picture: HTMLElement,
  share = 1,
): () => ScreenEllipse | undefined {
  const mark: ScreenEllipse = { x: 0, y: 0, rx: 0, ry: 0 };
  const sizes = new ResizeObserver(() => {
    mark.rx = picture.offsetWidth / 2;
    mark.ry = picture.offsetHeight / 2;
    mark.x = picture.offsetLeft + mark.rx;
    mark.y = picture.offsetTop + mark.ry;
    mark.rx *= share;
    mark.ry *= share;
  });
  sizes.observe(box);
  sizes.observe(picture);
  run.signal.addEventListener('abort', () => sizes.disconnect());
  return () => (picture.isConnected && mark.rx > 0 ? mark : undefined);
}
