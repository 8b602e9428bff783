/** The code of the one map that older versions kept, whatever its country. */
export const LEGACY_CODE = 'legacy';

const LEGACY_NAME = 'map.data';
const PREFIX = 'map-';
const SUFFIX = '.data';
const PART = '.part';
const WHOLE = '.whole';

export const fileNameFor = (code: string): string => (code === LEGACY_CODE ? LEGACY_NAME : `${PREFIX}${code}${SUFFIX}`);

/** Where a download is written until it is complete. */
export const partNameFor = (code: string): string => fileNameFor(code) + PART;

/** An empty file that marks the part file as complete and as the country's map. */
export const markNameFor = (code: string): string => fileNameFor(code) + WHOLE;

/** The country of a map's final file; the empty text for any other file. */
export function codeFromName(name: string): string {
  if (name === LEGACY_NAME) return LEGACY_CODE;
  return name.startsWith(PREFIX) && name.endsWith(SUFFIX) ? name.slice(PREFIX.length, -SUFFIX.length) : '';
}

const codeBefore = (ending: string) => (name: string) =>
  name.endsWith(ending) ? codeFromName(name.slice(0, -ending.length)) : '';

export const codeFromPart = codeBefore(PART);
export const codeFromMark = codeBefore(WHOLE);
