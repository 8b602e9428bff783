import { isLoggedIn } from '../../../foundation/client/auth';
import { CONFIG } from '../../../foundation/config/config';
import * as effects from '../../../foundation/device/effects';
import * as haptics from '../../../foundation/device/haptics';
import type { Child } from '../../../foundation/page/element';
import { type Channel, enabled, setEnabled } from '../../../stages/sound/audio';
import * as compass from '../../compass/iranytu';
import { section } from '../../page';
import { hint, type Switch, switchButton } from './buttons';

const channel = (kind: Channel): Switch => ({
  bekapcsolva: () => enabled(kind),
  allit(on) {
    setEnabled(kind, on);
    return on;
  },
});

/** The switch for vibration, which vibrates when it is turned on. */
const vibration: Switch = {
  bekapcsolva: haptics.bekapcsolva,
  allit(on) {
    haptics.allit(on);
    haptics.rezeg('rajta');
    return on;
  },
};

export const soundSection = (): Child =>
  section(
    'menu.audio',
    switchButton('menu.audio.music', channel('music')),
    switchButton('menu.audio.battle', channel('battle')),
    switchButton('menu.audio.sfx', channel('sfx')),
  );

export const compassSection = (): Child =>
  isLoggedIn() &&
  CONFIG.freeCompass.enabled &&
  section('menu.compass', switchButton('menu.compass.toggle', compass), hint('menu.compass.hint'));

export const effectsSection = (): Child =>
  section('menu.effects', switchButton('menu.effects.embers', effects), hint('menu.effects.hint'));

export const vibrationSection = (): Child =>
  haptics.elerheto() &&
  section('menu.haptics', switchButton('menu.haptics.toggle', vibration), hint('menu.haptics.hint'));
