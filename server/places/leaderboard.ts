import type { LeaderboardAnswer, LeaderboardRow } from '../../src/foundation/client/wire';
import type { ServerPart } from '../core/game';
import { gameSettings } from '../world/settings';
import type { CountryLookup } from './countries';
import { allHoldings, type Holding } from './holdings';

const TOP = 10;

/** The players by places held; equals share a rank. */
export function rank(holdings: Pick<Holding, 'owner'>[]): LeaderboardRow[] {
  const counts = new Map<string, number>();
  for (const { owner } of holdings) counts.set(owner, (counts.get(owner) ?? 0) + 1);
  const rows = [...counts]
    .map(([name, n]) => ({ name, n }))
    .toSorted((a, b) => b.n - a.n || (a.name < b.name ? -1 : 1));
  return rows.map((row) => ({ rank: rows.findIndex(({ n }) => n === row.n) + 1, ...row }));
}

/** Counts the places that each player holds in a country, where the game's settings have a leaderboard. */
export const leaderboard = (countryOf: CountryLookup): ServerPart => ({
  tables: [],

  routes(app, game) {
    const schema = {
      querystring: {
        type: 'object',
        required: ['country'],
        properties: { country: { type: 'string', pattern: '^[a-z]{2}$' } },
      },
    };
    app.get<{ Querystring: { country: string } }>('/leaderboard', { schema }, (request): LeaderboardAnswer => {
      const { country } = request.query;
      const isOn = gameSettings(game).leaderboard.includes(country);
      if (!isOn) return { country, players: 0, places: 0, top: [], disabled: true };

      const here = allHoldings(game).filter(
        ({ lon, lat }) => lon !== null && lat !== null && countryOf(lon, lat) === country,
      );
      const rows = rank(here);
      const name = game.findPlayer(request)?.name;
      const me = rows.find((row) => row.name === name);
      return {
        country,
        players: rows.length,
        places: here.length,
        top: rows.slice(0, TOP).map((row) => ({ ...row, me: row === me })),
        ...(me && { me }),
      };
    });
  },
});
