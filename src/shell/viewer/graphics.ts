import { t } from '../../foundation/text/strings';
import type { MapScene } from '../../view/scene/scene3d';
import { joinLine } from '../../windows/line';
import { reloadAction, techNotice } from '../../windows/notice/notice';

/**
 * Tells of a map that stays dark. A phone may take the graphics from the page for a moment; once they are back the map
 * draws itself anew, and the notice goes.
 */
export function watchGraphics({ renderer }: Pick<MapScene, 'renderer'>): void {
  let told = false;
  joinLine('graphics', {
    // Nobody misses the map on a hidden page, and the phone gives the graphics back only when the page shows again.
    waits: () => !told && !document.hidden && renderer.getContext().isContextLost(),
    open: () => {
      told = true;
      const close = techNotice(t('err.contextLostTitle'), [t('err.contextLost')], reloadAction());
      const back = () => {
        told = false;
        close();
      };
      renderer.domElement.addEventListener('webglcontextrestored', back, { once: true });
    },
  });
}
