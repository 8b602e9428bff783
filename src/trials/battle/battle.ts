import { CONFIG } from '../../foundation/config/config';
import { rezeg } from '../../foundation/device/haptics';
import { announce } from '../../foundation/events';
import { button, element } from '../../foundation/page/element';
import { roll } from '../../foundation/rng';
import { oneOf } from '../../foundation/text/series';
import { t } from '../../foundation/text/strings';
import { player } from '../../game/player/player';
import { honapNap } from '../../map/earth/evszak';
import { daypartNow } from '../../map/weather/now';
import type { CardContext } from '../../places/card/screen';
import type { MapPlace } from '../../places/types';
import type { TrialScreen } from '../../quests/catalogue';
import { categoryOf } from '../../quests/category';
import { winTrial } from '../../quests/finish';
import { dieNotice } from '../../quests/loss';
import { resultView } from '../../quests/result';
import { BattleStage } from '../../stages/battle/battlestage';
import { sfx } from '../../stages/sound/audio';
import { arena } from './arena';
import { type Bout, fightOut } from './combat';
import { type EnemyRecord, pickEnemy } from './enemy';
import { finale } from './finale';
import { healthBar } from './healthbar';
import { countIn } from '../../quests/frame/countdown';
import { battleKeys } from './keys';
import { mountEnemyModel } from './mount';
import './battle.css';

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

/** The enemy stands there, and nothing counts until the player is ready. */
function prepare(host: HTMLElement, card: CardContext, place: MapPlace, foe: EnemyRecord): void {
  const { run } = card;
  const scene = arena(run);
  const bout: Bout = {
    run,
    arena: scene,
    enemy: mountEnemyModel(run, scene.box, foe, categoryOf(place.type), (...given) => new BattleStage(...given)),
    keys: battleKeys(),
    me: healthBar(t('battle.you'), player.max, 'me'),
    foe: healthBar(foe.name, foe.hp, 'foe'),
  };
  bout.me.set(player.hp);
  bout.enemy.setEmbers(true);
  const intro = element(
    'p',
    { class: 'battle-intro' },
    oneOf('battle.intro', Math.random, { name: foe.name }) || foe.name,
  );
  const howTo = element('p', {}, t('battle.howto'));
  const ready = element('div', { class: 'buttons' }, button(t('battle.start'), begin, { class: 'main-button' }));
  const foot = element('div', { class: 'battle-foot' }, intro, howTo, bout.keys.node, ready);
  const bars = element('div', { class: 'battle-bars' }, bout.me.node, bout.foe.node);
  host.append(element('div', { class: 'battle' }, bars, scene.box, foot));

  function begin(): void {
    ready.remove();
    intro.remove();
    run.play('battle');
    run.lock('trial');
    const { countdown } = CONFIG.enemies.reaction;
    bout.enemy.stage?.orbit(1000 * countdown);
    countIn(run, scene, countdown, go);
  }

  function go(): void {
    bout.enemy.fight();
    bout.enemy.setEmbers(false);
    howTo.remove();
    fightOut(bout, foe.hp, (won) => {
      run.unlock();
      if (won) win();
      else lose();
    });
  }

  function win(): void {
    sfx('ko');
    scene.say(t('battle.ko'));
    const { reward } = CONFIG.enemies;
    const { battleWin, battleFoeShare } = CONFIG.progress.xp;
    const tell = winTrial(host, card, place, {
      what: { kind: 'battle', foe: foe.name },
      xp: battleWin + Math.round(foe.hp * battleFoeShare),
      coins: roll(reward, Math.random),
      head: t('battle.win', { name: foe.name }),
    });
    run.owe(() => {
      run.calm();
      foot.remove();
      scene.say('');
      bout.enemy.stage?.emlek();
      tell();
    });
    finale(run, scene, bout.enemy.stage);
  }

  function lose(): void {
    sfx('lose');
    rezeg('vereseg');
    run.calm();
    foot.replaceWith(resultView(card, '✕', t('battle.lose')));
    announce('kestrine:notice', dieNotice());
  }
}
