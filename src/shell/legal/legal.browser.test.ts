import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { showLegalPage } from './legal';

test('keys scroll the privacy notice without a click into it', async () => {
  await showLegalPage('privacy');
  await userEvent.keyboard('{PageDown}');
  await expect.poll(() => scrollY).toBeGreaterThan(100);
});
