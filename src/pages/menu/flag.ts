import { zaszlo } from '../../map/earth/flags';

/** Rises with every flag, so that the ids inside the drawings stay unique on the page. */
let flagSeq = 0;

/** A language's flag. */
export function flag(code: string): DocumentFragment {
  const drawing = document.createElement('template');
  flagSeq += 1;
  drawing.innerHTML = zaszlo(code, flagSeq);
  return drawing.content;
}
