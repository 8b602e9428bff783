const MELY = 'aáoóuú';
const MAGAS = 'eéöőüű';
const SEMLEGES = 'ií';
const MAGANHANGZO = MELY + MAGAS + SEMLEGES;

/** Consonants of several letters; the longest first, since dzs ends with zs. */
const KETJEGYU = ['dzs', 'cs', 'dz', 'gy', 'ly', 'ny', 'sz', 'ty', 'zs'];

/** Words whose ending doesn't follow from their spelling. */
const KIVETEL = new Map([
  ['banshee', 'banshee-vel'],
  ['árnyék', 'árnyékkal'],
]);

/** Whether the word takes back-vowel endings. */
function mely(word: string): boolean {
  const vowels = [...word].filter((letter) => MAGANHANGZO.includes(letter));
  const last = vowels.at(-1);
  if (last === undefined) return false;
  return SEMLEGES.includes(last) ? vowels.some((vowel) => MELY.includes(vowel)) : MELY.includes(last);
}

function huVal1(word: string): string {
  const lower = word.toLowerCase();
  const exception = KIVETEL.get(lower);
  if (exception) return word + exception.slice(word.length);

  const ending = mely(lower) ? 'al' : 'el';
  const last = lower.slice(-1);
  if (MAGANHANGZO.includes(last)) {
    const long = { a: 'á', e: 'é' }[last] ?? last;
    return `${word.slice(0, -1)}${long}v${ending}`;
  }

  const consonant = KETJEGYU.find((letters) => lower.endsWith(letters)) ?? last;
  const stem = word.slice(0, word.length - consonant.length);
  // Already doubled, as in Troll or ssz.
  if (stem.toLowerCase().endsWith(consonant.charAt(0))) return word + ending;
  const doubled = consonant.length > 1 ? stem + consonant.charAt(0) + word.slice(stem.length) : word + last;
  return doubled + ending;
}

/** The name with the ending -val/-vel on its last word. */
export function huVal(name: string): string {
  const [, before = '', last = ''] = /^([^]*?)(\S*)$/.exec(name) ?? [];
  return last === '' ? name : before + huVal1(last);
}

/** The name or number with its article: "az" before a vowel, else "a". Numbers count as they are read aloud. */
export function huAz(name: string): string {
  const text = name.trim();
  if (text === '') return text;
  const digits = /^\d+/.exec(text)?.[0];
  const vowel = digits
    ? digits.startsWith('5') || (digits.startsWith('1') && [1, 4, 7].includes(digits.length))
    : MAGANHANGZO.includes(text.charAt(0).toLowerCase());
  return `${vowel ? 'az' : 'a'} ${text}`;
}

const RAGOK = new Map([
  [
    'hu',
    new Map([
      ['val', huVal],
      ['az', huAz],
    ]),
  ],
]);

/** The value in the form that the modifier names; unchanged where the language has no such form. */
export function ragoz<T extends string | number>(language: string, modifier: string, value: T): T | string {
  const rule = RAGOK.get(language)?.get(modifier);
  return rule ? rule(String(value)) : value;
}
