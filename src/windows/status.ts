import { CONFIG } from '../foundation/config/config';
import { element, type ElementOptions } from '../foundation/page/element';
import './status.css';

let flashUntil = 0;
let message = '';
let placeName = '';

/** A line of text that lies on the map; its place and colours follow from its id. */
export const mapNote = (id: string, attributes: ElementOptions['attributes'] = {}, text = ''): HTMLElement =>
  element('p', { id, class: 'map-note', attributes }, text);

/** The corner of the map that names the settlement. */
function corner(): HTMLElement {
  const there = document.getElementById('place-box');
  if (there) return there;
  const made = element('div', { id: 'place-box' }, mapNote('place-name', { role: 'status', hidden: true }));
  document.body.append(made);
  return made;
}

/** Puts a note under the settlement's name. */
export const noteUnderName = (note: HTMLElement): void => corner().append(note);

function show(text: string, isMessage = false): void {
  const box = corner();
  box.classList.toggle('message', isMessage);
  const line = box.firstElementChild as HTMLElement;
  line.textContent = text;
  line.hidden = text === '';
}

/** Shows the settlement's name, unless a message has the line. */
export function paintPlace(): void {
  if (Date.now() >= flashUntil) show(placeName);
}

/** Sets the settlement's name, which the line shows while there is no message. */
export function setPlaceName(name: string): void {
  // A walk sets the same name again and again, and screen readers would read it out each time.
  if (name === placeName) return;
  placeName = name;
  paintPlace();
}

/** Shows a short message: in the line at the bottom of the map, or over the open window. */
export function flash(msg: string, ms = 4000): void {
  if (msg === '') return;
  console.warn(msg);
  if (!CONFIG.ui.statusErrors) return;
  flashUntil = Date.now() + ms;
  message = msg;
  show(msg, true);
  setTimeout(paintPlace, ms + 50);
}

/** Ends a message that isn't true any more. */
export function unflash(msg: string): void {
  if (msg !== message) return;
  flashUntil = 0;
  paintPlace();
}
