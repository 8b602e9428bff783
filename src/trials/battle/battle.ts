import { CONFIG } from '../../foundation/config/config';
import { announce } from '../../foundation/events';
import { button, element } from '../../foundation/page/element';
import { roll } from '../../foundation/rng';
import { randomText } from '../../foundation/text/series';
import { t } from '../../foundation/text/strings';
import { player } from '../../game/player/player';
import { honapNap } from '../../map/earth/evszak';
import { daypartNow } from '../../map/weather/now';
import type { CardContext } from '../../places/card/screen';
import type { MapPlace } from '../../places/types';
import type { TrialScreen } from '../../quests/catalogue';
import { categoryOf } from '../../quests/category';
import { winTrial } from '../../quests/finish';
import { openGame } from '../../quests/frame/frame';
import { dieNotice } from '../../quests/loss';
import { BattleStage } from '../../stages/battle/battlestage';
import { sfx } from '../../stages/sound/audio';
import { fightOut } from './combat';
import { type EnemyRecord, pickEnemy } from './enemy';
import { finale } from './finale';
import { healthBar } from './healthbar';
import { battleKeys } from './keys';
import { mountEnemyModel } from './mount';
import './battle.css';

/** From the deadly blow to the announcement of the death, so that the blow is seen. */
const STRUCK_MS = 800;
/** From the announcement of the death to the result. */
const FALLEN_MS = 1500;

export const renderBattle: TrialScreen = (host, card, { place }) => {
  const now = { daypart: daypartNow(), date: honapNap(new Date()) };
  const enemy = pickEnemy(place.type, now, Math.random);
  if (enemy) prepare(host, card, place, enemy);
  else {
    host.append(
      element('p', {}, t('quest.noEnemy')),
      element('div', { class: 'buttons' }, button(t('quest.back'), card.pop)),
    );
  }
};

/** Shows the enemy, and starts the fight when the player is ready. */
function prepare(host: HTMLElement, card: CardContext, place: MapPlace, foe: EnemyRecord): void {
  const { run } = card;
  const keys = battleKeys();
  const bars = { me: healthBar(t('battle.you'), player.max, 'me'), foe: healthBar(foe.name, foe.hp, 'foe') };
  bars.me.set(player.hp);
  const game = openGame(host, card, {
    bar: element('div', {}, bars.me.node, bars.foe.node),
    texts: {
      intro: randomText('battle.intro', Math.random, { name: foe.name }) || foe.name,
      howTo: t('battle.howto'),
      start: t('battle.start'),
    },
    controls: [keys.node],
    keys: keys.shortcuts,
    preview: true,
    music: 'battle',
    wide: true,
    countdown: CONFIG.enemies.reaction.countdown,
    onCountdown: (ms) => enemy.stage?.orbit(ms),
    begin,
  });
  const enemy = mountEnemyModel(run, game.box, foe, categoryOf(place.type), (...given) => new BattleStage(...given));
  enemy.setEmbers(true);

  function begin(): void {
    enemy.fight();
    enemy.setEmbers(false);
    fightOut({ run, scene: game, enemy, keys, ...bars }, foe.hp, (won) => (won ? win() : lose()));
  }

  function win(): void {
    sfx('ko');
    game.say(t('battle.ko'));
    const { reward } = CONFIG.enemies;
    const { battleWin, battleFoeShare } = CONFIG.progress.xp;
    const showWin = winTrial(game.foot, card, place, {
      what: { kind: 'battle', foe: foe.name },
      xp: battleWin + Math.round(foe.hp * battleFoeShare),
      coins: roll(reward, Math.random),
      head: t('battle.win', { name: foe.name }),
    });
    game.decide('win', () => {
      enemy.showAsMemory();
      showWin();
    });
    finale(run, game, enemy.stage);
  }

  function lose(): void {
    const notice = dieNotice();
    game.decide('lose', () => {
      announce('kestrine:notice', notice);
      return [t('battle.lose')];
    });
    run.after(STRUCK_MS, () => game.announceEnd(t('death.title'), { resultMs: FALLEN_MS }));
  }
}
