import { CONFIG } from './foundation/config/config';
import { restore } from './foundation/client/auth';
import { init as reportErrors } from './foundation/client/hibajelzes';
import { applyStaticStrings, loadStrings, NO_STRINGS } from './foundation/text/strings';
import './foundation/page/page.css';
import { openDoor } from './pages/account/door';

reportErrors();
const door = document.querySelector<HTMLElement>('#door') ?? document.body;

if (await loadStrings()) {
  applyStaticStrings();
  openDoor(door);
  void restore();
} else {
  door.textContent = NO_STRINGS;
}

console.info('[kestrine]', CONFIG.build.version, CONFIG.build.number);
