import { isLoggedIn } from '../../foundation/client/auth';
import { type Child, element, fill } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { deleteAccountSection } from '../account/editor/rows';
import { section, showPage } from '../page';
import { langPicker } from './language';
import { addressSection } from './settings/address';
import { compassSection, effectsSection, soundSection, vibrationSection } from './settings/device';
import { hint } from './settings/buttons';
import { mapDeletionQuestion, mapsSection } from './settings/maps';
import { notifySection } from './settings/notify';
import { updateSection } from './settings/update';
import './settings/settings.css';

function languageSection(): Child {
  const languages = langPicker();
  return languages && section('menu.language', languages, isLoggedIn() && hint('menu.languageAccount'));
}

export function showSettings(): void {
  const page = element('div', { id: 'set-main', class: 'settings' });
  const { block, ask } = mapDeletionQuestion(page);
  const { signal } = showPage(t('menu.settings'), page, block);
  fill(
    page,
    soundSection(),
    addressSection(signal),
    compassSection(),
    effectsSection(),
    vibrationSection(),
    notifySection(),
    languageSection(),
    updateSection(),
    mapsSection(ask),
    deleteAccountSection(),
  );
}
