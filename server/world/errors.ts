import { isRecord } from '../../src/foundation/stored';
import type { ServerPart } from '../core/game';
import { Refusal } from '../core/refusal';
import { iso } from '../players/fields';

/** How many different errors of one day are kept: anybody may send reports. */
const PER_DAY = 500;
/** Days for which errors are kept. */
const KEPT = 30;

const text = (value: unknown, longest: number): value is string => typeof value === 'string' && value.length <= longest;

const dayOf = (moment: number) => iso(moment).slice(0, 10);

/** The script's path, without the address of the site that served the page, which is private. */
function pathOf(script: string): string {
  return URL.canParse(script) ? new URL(script).pathname : script;
}

/** The values of a report that are kept, in the order of the columns; undefined if the body isn't a report. */
function readReport(body: unknown): (string | number)[] | undefined {
  let report: unknown;
  try {
    report = JSON.parse(String(body));
  } catch {
    return undefined;
  }
  if (!isRecord(report)) return undefined;
  const { k, m, s, l, v, p } = report;
  const isReport =
    (k === 'error' || k === 'promise') &&
    (p === 'ios' || p === 'android' || p === 'web') &&
    text(m, 600) &&
    m !== '' &&
    text(s, 1000) &&
    text(v, 60);
  return isReport && Number.isSafeInteger(l) ? [k, m, pathOf(s), Number(l), v, p] : undefined;
}

/** Counts the errors that players' devices met, by day, and stores nothing about the players. */
export const errors: ServerPart = {
  tables: [
    `CREATE TABLE IF NOT EXISTS client_errors (
      day TEXT NOT NULL,
      kind TEXT NOT NULL,
      message TEXT NOT NULL,
      script TEXT NOT NULL,
      line INTEGER NOT NULL,
      version TEXT NOT NULL,
      platform TEXT NOT NULL,
      times INTEGER NOT NULL,
      PRIMARY KEY (day, kind, message, script, line, version, platform)
    ) STRICT`,
  ],

  routes(app, game) {
    void app.register(async (scope) => {
      // A page that is closing sends plain text, or names no type at all.
      scope.removeAllContentTypeParsers();
      scope.addContentTypeParser('*', { parseAs: 'string', bodyLimit: 8192 }, (_request, body, done) =>
        done(null, body),
      );

      scope.post('/errors', (request, reply) => {
        const report = readReport(request.body);
        if (!report) throw new Refusal(422, 'validation_failed');
        const day = dayOf(game.now());
        const known = game.db.run(
          `UPDATE client_errors SET times = times + 1
           WHERE day = ? AND kind = ? AND message = ? AND script = ? AND line = ? AND version = ? AND platform = ?`,
          [day, ...report],
        );
        const { n = 0 } =
          game.db.get<{ n: number }>('SELECT count(*) AS n FROM client_errors WHERE day = ?', [day]) ?? {};
        if (!known && n < PER_DAY) {
          game.db.run('DELETE FROM client_errors WHERE day < ?', [dayOf(game.now() - KEPT * 86_400_000)]);
          game.db.run('INSERT INTO client_errors VALUES (?, ?, ?, ?, ?, ?, ?, 1)', [day, ...report]);
          // Anybody may send a report: it must not look like another line of the log, even where a terminal breaks it.
          console.error(`A player's device reports: ${JSON.stringify(report).replace(/[\s\p{C}]+/gu, ' ')}`);
        }
        return reply.code(204).send();
      });
    });
  },
};
