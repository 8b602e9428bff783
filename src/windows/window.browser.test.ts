import { userEvent } from 'vitest/browser';
import { afterEach, describe, expect, test } from 'vitest';
import { element } from '../foundation/page/element';
import { createWindow } from './window';

const low = createWindow('low-popup');
const high = createWindow('high-popup', { layer: 1 });
const map = element('button', {}, 'the map');
document.body.append(map);

const view = (...content: Node[]) => ({ title: 'A window', content });
const open = () => [low.isOpen, high.isOpen];
const press = (target: Element, released = target) => {
  target.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  released.dispatchEvent(new MouseEvent('click', { bubbles: true }));
};

afterEach(() => {
  low.close();
  high.close();
});

test('Escape closes the topmost window only, whichever opened first', async () => {
  high.open(view());
  low.open(view());
  expect(Number(high.block.style.getPropertyValue('--window-order'))).toBe(1);
  await userEvent.keyboard('{Escape}');
  expect(open()).toEqual([true, false]);
  await userEvent.keyboard('{Escape}');
  expect(open()).toEqual([false, false]);
});

test('a window that must be answered holds Escape back from those below', async () => {
  low.open(view());
  high.open({ ...view(), dismissible: false });
  await userEvent.keyboard('{Escape}');
  press(high.block);
  expect(open()).toEqual([true, true]);
});

test('a tap beside the card closes the window, a text selection that ends there does not', () => {
  const input = element('input');
  low.open(view(input));
  press(input, low.block);
  expect(low.isOpen).toBe(true);
  press(low.block);
  expect(low.isOpen).toBe(false);
});

test('the focus enters, runs round inside and returns', async () => {
  map.focus();
  const first = element('input');
  const last = element('button', {}, 'Go');
  low.open({ ...view(first, last), focus: last });
  const seen = [document.activeElement];
  for (const keys of ['{Tab}', '{Tab}', '{Tab}', '{Shift>}{Tab}{/Shift}']) {
    await userEvent.keyboard(keys);
    seen.push(document.activeElement);
  }
  expect(seen).toEqual([last, low.block.querySelector('#low-close'), first, last, first]);
  low.close();
  expect(document.activeElement).toBe(map);
});

describe('an opening that is over', () => {
  test('closes no later one, and its signal has aborted', () => {
    const early = low.open(view());
    const late = low.open(view(element('p', {}, 'news')));
    early.close();
    expect([early.signal.aborted, late.signal.aborted, low.isOpen]).toEqual([true, false, true]);
    late.close();
    expect([late.signal.aborted, low.isOpen]).toEqual([true, false]);
  });

  test('leaves no password in the page', () => {
    low.open(view(element('input', { attributes: { type: 'password' } })));
    low.close();
    expect(low.block.querySelector('input')).toBeNull();
  });
});

test('no gesture over a window reaches the page below', () => {
  const heard: string[] = [];
  const types = ['pointerdown', 'pointermove', 'pointerup', 'click', 'wheel', 'keydown'];
  const end = new AbortController();
  for (const type of types) document.body.addEventListener(type, () => heard.push(type), { signal: end.signal });
  const button = element('button');
  low.open(view(button));
  for (const type of types) button.dispatchEvent(new Event(type, { bubbles: true }));
  end.abort();
  expect(heard).toEqual([]);
});
