import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { CustomPlaceRow } from '../../src/foundation/client/wire';
import { isRecord } from '../../src/foundation/stored';
import type { ServerPart } from '../core/game';

const EXAMPLES: CustomPlaceRow[] = [
  {
    key: 'welcome',
    coordinates: [
      { lon: 17.6204, lat: 47.0497 },
      { lon: 17.6268, lat: 47.0483 },
      { lon: 17.6172, lat: 47.0547 },
    ],
    title: {
      cs: 'Vítej, poutníče',
      de: 'Willkommen, Wanderer',
      en: 'Welcome, traveller',
      es: 'Bienvenido, viajero',
      fr: 'Bienvenue, voyageur',
      hu: 'Isten hozott, vándor',
      it: 'Benvenuto, viandante',
      pl: 'Witaj, wędrowcze',
      sk: 'Vitaj, pútnik',
    },
    description: {
      cs: 'Kdo přijde a rozhlédne se, dostane od města pár zlatých.',
      de: 'Wer kommt und sich umsieht, bekommt von der Stadt ein paar Goldstücke.',
      en: 'The town pays a coin or two to everyone who comes and looks around.',
      es: 'La villa da unas monedas de oro a quien viene y echa un vistazo.',
      fr: 'La ville offre quelques pièces d’or à qui vient et regarde autour de soi.',
      hu: 'A város néhány arannyal köszönti, aki eljön és körülnéz.',
      it: 'La città dona qualche moneta d’oro a chi viene e si guarda intorno.',
      pl: 'Kto przyjdzie i się rozejrzy, dostanie od miasta kilka sztuk złota.',
      sk: 'Kto príde a poobzerá sa, dostane od mesta pár zlatiek.',
    },
    reward_text: {
      cs: 'Město ti děkuje za návštěvu.',
      de: 'Die Stadt dankt dir für deinen Besuch.',
      en: 'The town thanks you for your visit.',
      es: 'La villa te agradece la visita.',
      fr: 'La ville te remercie de ta visite.',
      hu: 'A város köszöni a látogatást.',
      it: 'La città ti ringrazia della visita.',
      pl: 'Miasto dziękuje ci za odwiedziny.',
      sk: 'Mesto ti ďakuje za návštevu.',
    },
    kind: 'info',
    reward: 5,
  },
  {
    key: 'vasar',
    coordinates: [{ lon: 17.6197, lat: 47.0503 }],
    title: { hu: 'Vásár a főtéren' },
    description: { hu: 'Mézeskalács, kürtőskalács és friss pletykák.' },
    kind: 'info',
  },
];

/** Of an edited file, the rows that the game can show now. */
export function currentNotices(content: unknown, now: number): unknown[] {
  if (!Array.isArray(content)) return [];
  return content.filter((row: unknown) => {
    if (!isRecord(row) || typeof row.key !== 'string' || !row.key || !Array.isArray(row.coordinates)) return false;
    const from = Date.parse(String(row.valid_from));
    const to = Date.parse(String(row.valid_to));
    // A bound that can't be read is none: every comparison with it is false.
    return !(now < from || now >= to);
  });
}

/** The editors' notices on the map, from `poi.json` of the data folder. */
export const notices: ServerPart = {
  tables: [],

  routes(app, game) {
    const { dataFolder } = game.settings;
    const file = dataFolder && join(dataFolder, 'poi.json');
    if (file && !existsSync(file)) {
      mkdirSync(dataFolder, { recursive: true });
      writeFileSync(file, `${JSON.stringify(EXAMPLES, null, 2)}\n`);
    }

    app.get('/poi', () => {
      const content: unknown = file ? JSON.parse(readFileSync(file, 'utf8')) : EXAMPLES;
      return { pois: currentNotices(content, game.now()) };
    });
  },
};
