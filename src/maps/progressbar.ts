import { element } from '../foundation/page/element';
import { progressOf, type Progress } from './sizes';
import './progressbar.css';

export interface ProgressBar {
  block: HTMLElement;
  show: (progress: Progress) => void;
}

/** A bar that fills while something is downloaded, with the figures under it. */
export function progressBar(): ProgressBar {
  const bar = element('div', { class: 'progress-bar' });
  // Not a paragraph: empty paragraphs are hidden, so everything below would jump when the figures appear.
  const text = element('div', { class: 'progress-text' });
  const track = element('div', { class: 'progress-track', attributes: { role: 'progressbar' } }, bar);
  return {
    block: element('div', { class: 'progress' }, track, text),
    show(progress) {
      const now = progressOf(progress);
      bar.style.width = `${now.percent}%`;
      track.ariaValueNow = String(now.percent);
      text.textContent = now.text;
    },
  };
}
