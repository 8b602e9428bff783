import { setLang } from '../../foundation/client/accounts';
import { currentUser } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import type { Locale } from '../../foundation/config/config.services';
import { button, element } from '../../foundation/page/element';
import { asText, isRecord, storedRecord } from '../../foundation/stored';
import { LOCALE, setLocale, t } from '../../foundation/text/strings';
import { legfeljebb } from '../../foundation/wait';
import { flag } from './flag';
import './language.css';

const ACCOUNT_WAIT_MS = 4000;

/** A language chosen while signed in that isn't saved on the account yet. */
const NYELV_FUGGO = storedRecord<{ account: string; lang: string }>({
  name: 'lang.pending',
  read: (stored) => (isRecord(stored) ? { account: asText(stored.account), lang: asText(stored.lang) } : undefined),
});

const { locales, names } = CONFIG.i18n;

/** Saves the language on the account. If no answer comes, it is noted for another try; a refusal is final. */
async function saveOnAccount(lang: string): Promise<void> {
  const account = currentUser()?.id;
  if (!account) return;
  const result = await legfeljebb(setLang(lang), ACCOUNT_WAIT_MS);
  if (!result || (!result.ok && result.code === 'network')) NYELV_FUGGO.set({ account, lang });
  else NYELV_FUGGO.clear();
}

/** Saves a language on the account that could not be saved when it was chosen. */
export async function fiokNyelvPotlas(): Promise<void> {
  const pending = NYELV_FUGGO.get();
  if (!pending || pending.account !== currentUser()?.id) return;
  // The player has changed it again since.
  if (pending.lang !== LOCALE) NYELV_FUGGO.clear();
  else await saveOnAccount(pending.lang);
}

/** Whether the game's present language isn't saved on the account yet. */
export function isLanguageUnsaved(): boolean {
  const pending = NYELV_FUGGO.get();
  return pending?.account === currentUser()?.id && pending?.lang === LOCALE;
}

/**
 * The bar with the current language, which opens the list of all; a choice reloads the game. With `float` the list lies
 * over what follows. Undefined if there is only one language.
 */
export function langPicker({ float = false } = {}): HTMLElement | undefined {
  if (locales.length < 2) return undefined;

  async function choose(code: Locale): Promise<void> {
    if (code === LOCALE) {
      picker.open = false;
      return;
    }
    // The effect of taps before the page reloads would be lost.
    document.body.inert = true;
    await saveOnAccount(code);
    setLocale(code);
    location.reload();
  }

  const buttons = locales.map((code) =>
    button([flag(code), names[code]], () => choose(code), {
      class: 'sheet-choice',
      attributes: { lang: code, 'data-lang': code, 'aria-current': code === LOCALE && 'true' },
    }),
  );
  const label = `${t('menu.language')}: ${names[LOCALE]}`;
  const bar = element(
    'summary',
    { class: 'sheet-choice', attributes: { 'aria-label': label, title: t('menu.language') } },
    flag(LOCALE),
    names[LOCALE],
  );
  const list = element('div', { class: 'lang-list' }, ...buttons);
  const picker = element('details', { class: float ? 'lang-picker float' : 'lang-picker' }, bar, list);
  // The list may open below the visible part of the page.
  picker.addEventListener('toggle', () => picker.open && list.scrollIntoView({ block: 'nearest' }));
  if (float) closeWhenLeft(picker, bar);
  return picker;
}

/** Closes the list on Escape, or when the focus leaves it: else it would hide the control that has the focus. */
function closeWhenLeft(picker: HTMLDetailsElement, bar: HTMLElement): void {
  picker.addEventListener('focusout', ({ relatedTarget }) => {
    if (relatedTarget instanceof Node && !picker.contains(relatedTarget)) picker.open = false;
  });
  picker.addEventListener('keydown', ({ key }) => {
    if (key !== 'Escape') return;
    picker.open = false;
    bar.focus();
  });
}
