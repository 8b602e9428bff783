import { userEvent } from 'vitest/browser';
import { expect, test, vi } from 'vitest';
import { devtools } from '../testing/devtools';
import { sendPointer } from '../testing/thumb';
import { stepper } from './stepper';

test('a press steps once, and a held button goes on until it is let go or at the end', async () => {
  const made = stepper({ id: 'n', label: 'Days', max: 8, changed: vi.fn() });
  document.body.append(made.row);
  const more = made.row.querySelector<HTMLElement>('#n-more');
  if (!more) throw new Error('no button');
  await userEvent.click(more);
  expect(made.value).toBe(2);

  more.dispatchEvent(new PointerEvent('pointerdown'));
  await expect.poll(() => made.value).toBeGreaterThan(4);
  more.dispatchEvent(new PointerEvent('pointerup'));
  const reached = made.value;
  sendPointer(more, 'click', 0, 1);
  expect(made.value).toBe(reached);

  more.focus();
  more.dispatchEvent(new PointerEvent('pointerdown'));
  await expect.poll(() => made.value).toBe(8);
  expect(document.activeElement?.id).toBe('n-less');
  // That hold ended without a click, so the next click is a separate one, such as a key's.
  made.value = 7;
  more.click();
  expect(made.value).toBe(8);
});

test('a held key stays at the end', async () => {
  const made = stepper({ id: 'n', label: 'Days', max: 3, changed: vi.fn() });
  document.body.append(made.row);
  made.row.querySelector<HTMLElement>('#n-more')?.focus();
  const key = { type: 'keyDown', key: 'Enter', text: '\r', windowsVirtualKeyCode: 13 };
  for (const autoRepeat of [false, true, true, true]) await devtools('Input.dispatchKeyEvent', { ...key, autoRepeat });
  expect(made.value).toBe(3);
});

test('an unchanged number isn’t written again: screen readers would repeat it', () => {
  const made = stepper({ id: 'n', label: 'Litres', max: 8, changed: vi.fn() });
  const writing = new MutationObserver(vi.fn());
  writing.observe(made.row, { characterData: true, childList: true, subtree: true });
  made.max = 7;
  made.value = 1;
  expect(writing.takeRecords()).toEqual([]);
});
