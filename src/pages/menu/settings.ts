import { isLoggedIn } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import * as effects from '../../foundation/device/effects';
import * as haptics from '../../foundation/device/haptics';
import { button, element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { type Channel, enabled, setEnabled } from '../../stages/sound/audio';
import { leavingSection } from '../account/editor/rows';
import * as compass from '../compass/iranytu';
import { section, showPage } from '../page';
import { langPicker } from './language';
import './settings.css';

interface Switch {
  bekapcsolva: () => boolean;
  /** Gives the state that holds from now on. */
  allit: (on: boolean) => boolean;
}

function switchButton(label: TextKey, { bekapcsolva, allit }: Switch): HTMLButtonElement {
  const state = element('b');
  const made = button([t(label), state], () => paint(allit(!bekapcsolva())), {
    class: 'switch sheet-choice',
    attributes: { role: 'switch' },
  });
  const paint = (on: boolean) => {
    state.textContent = t(on ? 'menu.audio.on' : 'menu.audio.off');
    made.ariaChecked = String(on);
  };
  paint(bekapcsolva());
  return made;
}

const hint = (key: TextKey) => element('p', { class: 'hint' }, t(key));

/** Lets the player feel what was switched on. */
const vibration: Switch = {
  bekapcsolva: haptics.bekapcsolva,
  allit(on) {
    haptics.allit(on);
    haptics.rezeg('rajta');
    return on;
  },
};

const channel = (kind: Channel): Switch => ({
  bekapcsolva: () => enabled(kind),
  allit(on) {
    setEnabled(kind, on);
    return on;
  },
});

export function showSettings(): void {
  const languages = langPicker();
  const sections = [
    section(
      'menu.audio',
      switchButton('menu.audio.music', channel('music')),
      switchButton('menu.audio.battle', channel('battle')),
      switchButton('menu.audio.sfx', channel('sfx')),
    ),
    isLoggedIn() &&
      CONFIG.freeCompass.enabled &&
      section('menu.compass', switchButton('menu.compass.toggle', compass), hint('menu.compass.hint')),
    section('menu.effects', switchButton('menu.effects.embers', effects), hint('menu.effects.hint')),
    haptics.elerheto() &&
      section('menu.haptics', switchButton('menu.haptics.toggle', vibration), hint('menu.haptics.hint')),
    languages && section('menu.language', languages, isLoggedIn() && hint('menu.languageAccount')),
    leavingSection(),
  ];
  showPage(t('menu.settings'), element('div', { class: 'settings' }, ...sections));
}
