const SMALLEST_PX = 18;
const STEPS = 14;

/** Makes a stage's big caption smaller until its words fit the stage. */
export function feliratIlleszt(caption: HTMLElement): void {
  caption.style.fontSize = '';
  let size = Number.parseFloat(getComputedStyle(caption).fontSize);
  for (let i = 0; i < STEPS && size > SMALLEST_PX && caption.scrollWidth > caption.clientWidth + 1; i++) {
    size *= 0.9;
    caption.style.fontSize = `${size.toFixed(1)}px`;
  }
}
