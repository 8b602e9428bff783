import { CONFIG } from './foundation/config/config';
import { restore } from './foundation/client/auth';
import { init as reportErrors } from './foundation/client/hibajelzes';
import { listen } from './foundation/events';
import { applyStaticStrings, loadStrings, NO_STRINGS } from './foundation/text/strings';
import './foundation/page/page.css';
import { adoptAccountName, belepesKinal, handleMailLinks, kiesesMondd } from './pages/account/account';
import { wireMenu } from './pages/menu/menu';
import { wireNotice } from './windows/notice/notice';

reportErrors();
wireNotice();

if (await loadStrings()) {
  applyStaticStrings();
  wireMenu();
  listen('kestrine:auth', adoptAccountName);
  listen('kestrine:replaced', kiesesMondd);
  listen('kestrine:banned', kiesesMondd);
  void handleMailLinks();
  belepesKinal();
  void restore();
} else {
  document.body.textContent = NO_STRINGS;
}

console.info('[kestrine]', CONFIG.build.version, CONFIG.build.number);
