import { t } from '../../foundation/text/strings';
import { ownedPlaces, player, requireFor } from '../../game/player/player';

/** What the player lacks for a level: holdings, coins or both. */
export function missingText(level: number): string {
  const { owned, coins } = requireFor(level);
  const holdings = t('levels.needOwned', { n: owned });
  const lacks = [ownedPlaces() < owned && holdings, player.coins < coins && t('levels.needCoins', { n: coins })];
  return lacks.filter(Boolean).join(', ') || holdings;
}
