import type { WayName } from '../ground/ways';

/** Adjectives in the form that stands before "ulica"; before the other nouns, they lose or change their last letter. */
const ADJECTIVES = `
  Bačvarska Bademova Barkarska Bijela Borova Bunarska Cvjetna Česminova Čempresova Duga Donja Dupinska Galebova Gornja
  Hrastova Istočna Jasenova Jedrarska Jorgovanova Južna Kamena Kapetanska Kaštelanska Klesarska Koraljna Kovačka Kratka
  Krojačka Lavandina Lončarska Lovorova Lučka Maslinarska Mala Medarska Mirna Mlinarska Mornarska Mramorna Nova
  Oleandrova Orlovska Ovčarska Pekarska Pelinova Pjeskovita Pomorska Postolarska Potočna Ribarska Ružina Ružmarinova
  Sjeverna Smokvina Solarska Sokolska Stara Stolarska Strma Sunčana Tamarisova Tesarska Tiha Tkalačka Topla Trnova
  Uljarska Uska Užarska Velika Vinogradska Vjetrena Vrtna Zapadna Zelena Zidarska Zlatna Zvonarska`
  .trim()
  .split(/\s+/);

const masculine = (adjective: string): string =>
  /..(ov|in)a$/.test(adjective) ? adjective.slice(0, -1) : `${adjective.slice(0, -1)}i`;

/** Last words that only these kinds of streets get, so that no other kind makes the same names. */
const ENDINGS: Partial<Record<WayName, string[]>> = {
  livingStreet: ['prolaz', 'odvojak'],
  pedestrian: ['klanac', 'uspon'],
};

/** Each number gives another name until all are used; neighbouring numbers give names far apart in the alphabet. */
export function croatianStreet(number: number, kind: WayName): string {
  const adjective = ADJECTIVES[(number * 73) % ADJECTIVES.length] ?? '';
  const endings = ENDINGS[kind] ?? ['ulica', 'put', 'vijenac'];
  const ending = endings[Math.floor(number / ADJECTIVES.length) % endings.length] ?? 'ulica';
  return `${ending === 'ulica' ? adjective : masculine(adjective)} ${ending}`;
}
