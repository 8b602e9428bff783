import { expect, test } from 'vitest';
import { element } from '../../foundation/page/element';
import { createWindow } from '../window';
import { createForm, field, textField } from './form';

test('a problem is visible, even far below the focused control', () => {
  const box = element('input', { attributes: { type: 'checkbox' } });
  const tall = field('tall', box, box, element('div', { attributes: { style: 'height: 560px' } }));
  const form = createForm({
    content: [tall, textField('name', 'Name', {}), textField('town', 'Town', {})],
    submit: 'Send',
    cancel: () => undefined,
    send: () => Promise.resolve(),
  });
  createWindow('form-popup').open({ title: 'A form', content: [form.element] });

  form.showProblems({ tall: 'Choose!' });
  expect(document.activeElement).toBe(box);
  const words = tall.row.querySelector('.problem')?.getBoundingClientRect();
  expect(words && document.elementFromPoint(words.x + 5, words.bottom - 3)?.textContent).toBe('Choose!');
});
