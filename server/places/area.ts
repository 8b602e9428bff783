import type { OwnedPlace } from '../../src/foundation/client/wire';
import type { ServerPart } from '../core/game';
import { Refusal } from '../core/refusal';
import { turn } from '../core/turns';
import { iso, text } from '../players/fields';
import { createAtlas, type Box } from './atlas';
import type { Holding } from './holdings';

/** The client asks for at most 1.9 degrees a side. */
const WIDEST_AREA = 2;

/** The client asks a little beyond its places. Far beyond, a step would no longer lead on to the next cell. */
const EARTH: Box = [-181, -91, 181, 91];

/** Answers with more places than this wait for their turn. */
const MANY = 500;

/** Notes each place whose answer may have changed, whichever part of the server changed it. */
const WATCH = [
  'CREATE TEMP TABLE changed (key TEXT NOT NULL)',
  'INSERT INTO changed SELECT key FROM places',
  'CREATE TEMP TRIGGER won AFTER INSERT ON places BEGIN INSERT INTO changed VALUES (new.key); END',
  'CREATE TEMP TRIGGER moved AFTER UPDATE ON places BEGIN INSERT INTO changed VALUES (new.key); END',
  'CREATE TEMP TRIGGER gone AFTER DELETE ON places BEGIN INSERT INTO changed VALUES (old.key); END',
  `CREATE TEMP TRIGGER renamed AFTER UPDATE OF name ON accounts BEGIN
    INSERT INTO changed SELECT key FROM places WHERE holder = new.id;
  END`,
];

const CHANGED = `SELECT news.key, accounts.name AS owner, since, claims, lon, lat
  FROM (SELECT DISTINCT key FROM changed) AS news
  LEFT JOIN places ON places.key = news.key AND released = 0 LEFT JOIN accounts ON accounts.id = holder`;

/** Of a place that nobody holds, only the key is known. */
type Changed = Pick<Holding, 'key' | 'since' | 'claims' | 'lon' | 'lat'> & { owner: string | null };

function readBox(bbox: string): Box {
  const [minLon = NaN, minLat = NaN, maxLon = NaN, maxLat = NaN, ...more] = bbox.split(',').map(Number);
  const [width, height] = [maxLon - minLon, maxLat - minLat];
  const isArea = width >= 0 && width <= WIDEST_AREA && height >= 0 && height <= WIDEST_AREA && more.length === 0;
  const isOnEarth = minLon >= EARTH[0] && minLat >= EARTH[1] && maxLon <= EARTH[2] && maxLat <= EARTH[3];
  if (!isArea || !isOnEarth) throw new Refusal(422, 'validation_failed', { reason: 'bbox' });
  return [minLon, minLat, maxLon, maxLat];
}

/** Who holds what on a part of the map. Every player asks for it often, so the answer's pieces are kept ready. */
export const area: ServerPart = {
  tables: WATCH,

  routes(app, game) {
    const atlas = createAtlas();

    function update(): void {
      const news = game.db.all<Changed>(CHANGED);
      if (news.length === 0) return;
      for (const { key, owner, since, claims, lon, lat } of news) {
        if (owner === null || lon === null || lat === null) atlas.remove(key);
        else {
          const place: OwnedPlace = { key, owner, owned_since: iso(since), claims, lon, lat };
          atlas.put(key, { lon, lat, json: JSON.stringify(place) });
        }
      }
      game.db.run('DELETE FROM changed');
    }
    update();

    const schema = { querystring: { type: 'object', required: ['bbox'], properties: { bbox: text(100) } } };
    app.get<{ Querystring: { bbox: string } }>('/places/area', { schema }, async (request, reply) => {
      const box = readBox(request.query.bbox);
      update();
      if (atlas.count(box) > MANY) {
        await turn(request);
        update();
      }
      return reply.type('application/json').send(atlas.answer(box));
    });
  },
};
