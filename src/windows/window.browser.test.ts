import { userEvent } from 'vitest/browser';
import { afterEach, describe, expect, test } from 'vitest';
import { button, element } from '../foundation/page/element';
import { devtools } from '../foundation/testing/devtools';
import { createWindow, keepingFocus } from './window';

const low = createWindow('low-popup');
const high = createWindow('high-popup', { layer: 1 });
const map = element('button', {}, 'the map');
document.body.append(map);

const view = (...content: Node[]) => ({ title: 'A window', content });
const open = () => [low.isOpen, high.isOpen];
/** Whether the arrow and the cross are visible. */
const ways = () => ['high-back', 'high-close'].map((id) => document.getElementById(id)?.checkVisibility());
const stepper = () => [element('br'), button('+', () => undefined, { id: 'more' })];
const frame = () => new Promise(requestAnimationFrame);
/** The animations that run while the window opens. */
const moves = () => low.block.getAnimations({ subtree: true });
const press = (target: Element, released = target, pointerType = 'touch') => {
  target.dispatchEvent(new PointerEvent('pointerdown', { pointerType, bubbles: true }));
  released.dispatchEvent(new MouseEvent('click', { bubbles: true }));
};

/** Sends a form with a password and closes the window; returns a weak reference to the form. */
const typePassword = () => {
  const send = button('Log in', () => undefined);
  const form = element('form', {}, element('input', { attributes: { type: 'password' } }), send);
  low.open(view(form));
  press(send);
  low.close();
  return new WeakRef(form);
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

test('a locked window has no way out, and holds Escape back from those below', async () => {
  low.open(view());
  const trial = high.open({ ...view(), back: () => undefined });
  expect(ways()).toEqual([true, true]);
  trial.lock(true);
  trial.repaint({ title: 'The next question' });
  expect(ways()).toEqual([false, false]);
  await userEvent.keyboard('{Escape}');
  press(high.block);
  expect(open()).toEqual([true, true]);
  trial.lock(false);
  expect(ways()).toEqual([true, true]);
  press(high.block);
  expect(open()).toEqual([true, false]);
});

test('only the cross closes a crossOnly window', async () => {
  low.open({ ...view(), crossOnly: true });
  await userEvent.keyboard('{Escape}');
  press(low.block);
  expect(low.isOpen).toBe(true);
  document.getElementById('low-close')?.click();
  expect(low.isOpen).toBe(false);
});

test('the arrow leads back from screen to screen, and the front page has none', () => {
  const arrow = low.block.querySelector<HTMLElement>('#low-back');
  const front = () => low.open({ ...view(), title: 'Front' });
  front();
  const screen = low.open({ ...view(), title: 'Screen', back: front });
  expect([arrow?.hidden, low.block.querySelector('h2')?.textContent]).toEqual([false, 'Screen']);
  arrow?.click();
  expect([arrow?.hidden, low.block.querySelector('h2')?.textContent]).toEqual([true, 'Front']);
  expect(screen.signal.aborted).toBe(true);
});

test('a repaint keeps the scrolling, and the focus on the control that stands for the old one', () => {
  const { repaint, signal } = low.open(view(...stepper()));
  const body = document.getElementById('more')?.parentElement as HTMLElement;
  body.style.cssText = 'height: 50px; line-height: 100px';
  body.scrollTop = 70;
  document.getElementById('more')?.focus({ preventScroll: true });
  repaint({ content: stepper() });
  expect([document.activeElement?.id, body.scrollTop, signal.aborted]).toEqual(['more', 70, false]);
  const part = element('div', {}, element('button'));
  repaint({ content: [part] });
  part.querySelector('button')?.focus();
  keepingFocus(part, () => part.replaceChildren());
  expect(document.activeElement).toBe(low.block.querySelector('.menu-card'));
});

test('a tap beside the card closes the window, a text selection that ends there does not', () => {
  const input = element('input');
  low.open(view(input));
  press(input, low.block);
  expect(low.isOpen).toBe(true);
  press(low.block);
  expect(low.isOpen).toBe(false);
});

test.each([
  ['touch', 'Wanderer', [true, false]],
  ['touch', '{Shift}', [false, false]],
  ['mouse', 'Wanderer', [false, false]],
])('after a %s beside the card, then another, a field with "%s" typed is open: %s', async (pointer, keys, isOpen) => {
  const input = element('input');
  low.open({ ...view(input), focus: input });
  await userEvent.keyboard(keys);
  const seen = isOpen.map(() => {
    press(low.block, low.block, pointer);
    // The browser does the same, which puts a phone's keyboard away.
    input.blur();
    return low.isOpen;
  });
  expect(seen).toEqual(isOpen);
});

test('the focus enters, runs round inside and returns', async () => {
  map.focus();
  const first = element('input');
  const last = element('summary', {}, 'More');
  const unseen = element('button', { attributes: { style: 'visibility: hidden' } });
  low.open({ ...view(first, element('details', {}, last, element('button', {}, 'Go')), unseen), focus: last });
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

  test('leaves no password in the page, nor in memory', async () => {
    const form = typePassword();
    expect(low.block.querySelector('input')).toBeNull();
    await devtools('HeapProfiler.collectGarbage', {});
    expect(form.deref()).toBeUndefined();
  });
});

test('a window fades in, but not when it replaces another or gets its frame back after a stage', async () => {
  await frame();
  low.open(view());
  expect(moves()).toHaveLength(2);
  for (const move of moves()) move.finish();
  low.block.classList.add('filled');
  await frame();
  low.block.classList.remove('filled');
  expect(moves()).toEqual([]);
  low.close();
  high.open(view());
  high.close();
  low.open(view());
  expect(moves()).toEqual([]);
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

test('the keys scroll a long page that has nothing to focus', async () => {
  const text = element('p');
  text.style.height = '5000px';
  low.open(view(text));
  const page = text.parentElement as HTMLElement;
  await userEvent.keyboard('{End}');
  expect(page.scrollTop).toBe(page.scrollHeight - page.clientHeight);
  await userEvent.keyboard('{Home}');
  expect(page.scrollTop).toBe(0);
});
