import { beforeAll, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { accept } from '../../foundation/client/auth';
import { CONFIG } from '../../foundation/config/config';
import { type Answer, fakeServer } from '../../foundation/testing/fakeserver';
import { openRegister } from './register';

beforeAll(() => void Object.assign(CONFIG.api, { enabled: true, baseUrl: 'https://game.example' }));

function input(name: string): HTMLInputElement {
  const found = document.querySelector<HTMLInputElement>(`#register-popup [name=${name}]`);
  if (!found) throw new Error(`The form doesn't ask for ${name}.`);
  return found;
}

/** Opens the form, and returns its values. */
function open(): unknown[] {
  openRegister(() => undefined);
  return [input('email').value, input('name').value, input('consent').checked];
}

const TYPED = { email: 'ilka@game.example', name: 'Ilka', password: 'a good secret', password2: 'a good secret' };

async function signUp(answer: Answer): Promise<void> {
  fakeServer(({ url }) => (url.endsWith('captcha') ? [200, { enabled: false }] : answer));
  document.querySelector<HTMLElement>('#register-popup .main-button')?.click();
  await expect.poll(() => document.querySelector('#register-popup .main-button:disabled')).toBeNull();
}

const signIn = () =>
  accept({ status: 200, data: { tokens: { access_token: 'a', refresh_token: 'r' }, user: { id: 'ilka' } } });

test.each<[string, () => unknown, unknown[]]>([
  ['was refused', () => signUp([409, { error: { code: 'already_exists' } }]), [TYPED.email, TYPED.name, true]],
  ['must confirm the address', () => signUp([201, { verify_required: true }]), ['', '', false]],
  ['signed in after all', signIn, ['', '', false]],
])('the form for a new account, after a player who filled it in and %s', async (_, act, left) => {
  open();
  for (const [name, value] of Object.entries(TYPED)) await userEvent.fill(input(name), value);
  for (const name of ['lang', 'consent']) if (!input(name).checked) input(name).click();
  await act();
  expect(open()).toEqual(left);
});
