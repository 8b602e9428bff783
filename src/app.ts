import { init as reportErrors } from './foundation/client/hibajelzes';
import { hearEveryFinger } from './foundation/page/fingers';
import './foundation/page/layers.css';
import { hideBrokenPictures } from './foundation/page/loading';
import './foundation/page/page.css';
import { boot } from './shell/start/boot';
import { wireNotice } from './windows/notice/notice';

declare global {
  /** The page's own belief until this code runs. */
  let codeIsLost: boolean;
}

codeIsLost = false;
reportErrors();
hideBrokenPictures();
hearEveryFinger();
wireNotice();

void boot();
