import { init as reportErrors } from './foundation/client/hibajelzes';
import './foundation/page/layers.css';
import { hideBrokenPictures } from './foundation/page/loading';
import './foundation/page/page.css';
import { boot } from './shell/start/boot';
import { wireNotice } from './windows/notice/notice';

reportErrors();
hideBrokenPictures();
wireNotice();

void boot();
