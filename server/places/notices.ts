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
    title: { en: 'Welcome, traveller', hu: 'Isten hozott, vándor' },
    description: {
      en: 'The town pays a coin or two to everyone who comes and looks around.',
      hu: 'A város néhány arannyal köszönti, aki eljön és körülnéz.',
    },
    reward_text: { en: 'The town thanks you for your visit.', hu: 'A város köszöni a látogatást.' },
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
