import { element, fill } from '../../../foundation/page/element';
import { t } from '../../../foundation/text/strings';
import * as applelogin from './applelogin';
import type { ButtonFailure } from './button';
import * as googlelogin from './googlelogin';
import { signInError, type ProviderName, report } from './messages';
import { appleBelep, googleBelep, type Host } from './signin';

export interface RowHost extends Omit<Host, 'hiba'> {
  mod: 'signin' | 'signup';
  /** Keeps the window's own form from sending at the same time. */
  runBusy: (task: () => Promise<void>) => Promise<void>;
}

/** Fills the row with the buttons of the providers that are offered here. Without any it stays empty. */
export function fillRow(row: HTMLElement, { mod, signal, runBusy, bezar }: RowHost): void {
  if (signal.aborted) return;
  const message = element('p', { class: 'message', attributes: { role: 'alert' } });
  const hiba = (text = '') => void (message.textContent = text);
  const host = { signal, bezar, hiba };

  const onHiba = (kie: ProviderName) => (code: ButtonFailure, detail?: string) => {
    if (code === 'unavailable') return;
    report(kie, code, detail);
    const cause = detail ? ` (${detail})` : '';
    hiba(code === 'no_account' ? t('auth.googleNoAccount') + cause : signInError(kie, detail));
  };

  const putGoogle = (hely: HTMLElement) =>
    googlelogin.gomb(hely, {
      felirat: t('auth.google'),
      ...(mod === 'signup' && { mod }),
      signal,
      onToken: (token) => void runBusy(() => googleBelep(token, host)),
      onHiba: onHiba('google'),
    });
  const putApple = (hely: HTMLElement) =>
    applelogin.gomb(hely, {
      felirat: t('auth.apple'),
      signal,
      onJegy: (ticket) => void runBusy(() => appleBelep(ticket, host)),
      onHiba: onHiba('apple'),
    });

  const offered = [googlelogin.elerheto() && putGoogle, applelogin.elerheto() && putApple].filter(
    (put) => put !== false,
  );
  if (offered.length === 0) return;
  const places = offered.map((put) => ({ put, hely: element('div', { class: 'provider-place' }) }));
  const or = element('p', { class: 'or' }, t('auth.or'));
  const buttons = places.map(({ hely }) => hely);
  fill(row, ...(mod === 'signup' ? [...buttons, message, or] : [or, ...buttons, message]));

  async function show({ put, hely }: (typeof places)[number]): Promise<void> {
    if (await put(hely)) return;
    hely.remove();
    if (buttons.every((button) => !button.isConnected)) fill(row);
  }
  for (const place of places) void show(place);
}
