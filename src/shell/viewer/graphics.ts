import { t } from '../../foundation/text/strings';
import type { MapScene } from '../../view/scene/scene3d';
import { queueWindow } from '../../windows/line';
import { reloadAction, techNotice } from '../../windows/notice/notice';

/**
 * Tells the player when the map stays dark. A phone may take the graphics from the page for a moment; once they are
 * back, the map is drawn again and the notice closes.
 */
export function watchGraphics({ renderer }: Pick<MapScene, 'renderer'>): void {
  let told = false;
  queueWindow('graphics', {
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
