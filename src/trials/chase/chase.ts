import { CONFIG } from '../../foundation/config/config';
import { QS } from '../../foundation/config/switches';
import { rezeg } from '../../foundation/device/haptics';
import { element } from '../../foundation/page/element';
import { t, type TextKey } from '../../foundation/text/strings';
import { harder } from '../../game/player/player';
import type { ActiveMission } from '../../game/missions/state';
import type { CardContext } from '../../places/card/screen';
import type { BoardKind } from '../../places/made/boards';
import { missionGame } from '../../quests/catalogue';
import { endMissionGame } from '../../quests/missionend';
import { sfx } from '../../stages/sound/audio';
import { flatMark } from '../archery/flat';
import { type Aim, offCentre } from '../archery/orbit';
import { openShooting } from '../archery/shooting';
import { showHit } from '../battle/blows';
import { enemyById } from '../battle/enemy';
import { finale, whenStalled } from '../battle/finale';
import { healthBar } from '../battle/healthbar';
import { mountEnemyModel } from '../battle/mount';
import { ChaseStage } from './chasestage';
import { runnerHp, wound } from './hunt';
import './chase.css';

/** For a developer: every chase goes down this street. */
const FORCED_STREET = QS.get('chaseScene');
/** How long the empty street is shown after the escape. */
const GONE_MS = 700;
const SLOW_STAGE_MS = 3000;

const build = (...[box, model, options]: ConstructorParameters<typeof ChaseStage>): ChaseStage =>
  new ChaseStage(box, model, { ...options, ...(FORCED_STREET && { variant: Number(FORCED_STREET) }) });

function renderChase(host: HTMLElement, card: CardContext, mission: ActiveMission, from: BoardKind): void {
  const { run } = card;
  const { chase } = CONFIG.enemies;
  const model = mission.model ?? 'bandit';
  const runner = enemyById(model, Math.random);
  let hp = runnerHp(Math.random);
  const bar = healthBar(runner.name, hp, 'foe');
  const { speed, pulse, minR, maxR } = chase.orbit;
  const game = openShooting(host, card, {
    settings: chase,
    bar: bar.node,
    texts: {
      intro: t(`chase.intro.${model}` as TextKey, { from: t(`chase.from.${from}`) }),
      howTo: t('chase.howto'),
      start: t('chase.start'),
    },
    swing: {
      speed: Math.max(0.6, harder('chaseOrbit', speed)),
      pulse,
      inner: [minR, minR],
      outer: [maxR, maxR],
      wide: 0.62,
    },
    wide: true,
    crosshairStart: 'near',
    mark: () => drawnBody() ?? enemy.stage?.body(),
    onCountdown: (ms) => enemy.stage?.orbit(ms),
    begin() {
      enemy.setEmbers(false);
      enemy.fight();
    },
    shoot,
    timeUp: lose,
  });
  const drawn = element('div', { class: 'drawn-runner' });
  const drawnBody = flatMark(run, game.box, drawn);
  const enemy = mountEnemyModel(run, game.box, runner, 'chase', build, drawn);
  enemy.setEmbers(true);

  function shoot(aim: Readonly<Aim>): void {
    const hit = wound(offCentre(aim), Math.random);
    if (!hit) {
      sfx('miss');
      game.rise(t('chase.miss'), 'fair', `${aim.x}px`, `${aim.y}px`);
      return;
    }
    hp -= hit.damage;
    bar.set(hp);
    sfx('spark', 0);
    if (hit.critical) sfx('crit');
    rezeg(hit.critical ? 'kritikus' : 'talalat');
    showHit(game, bar, enemy.stage, { ...hit, last: hp <= 0, at: aim });
    enemy.stage?.sparkAt(aim.nx, aim.ny);
    enemy.stage?.lok();
    if (hp <= 0) win();
  }

  function win(): void {
    enemy.markBeaten();
    const reward = endMissionGame('chase', mission, true);
    game.decide('win', () => {
      sfx('win');
      enemy.showAsMemory();
      return [t(`chase.caught.${model}` as TextKey), ...reward];
    });
    sfx('ko');
    game.say(t('battle.ko'));
    finale(run, game, enemy.stage);
  }

  function lose(): void {
    const cost = endMissionGame('chase', mission, false);
    game.decide('lose', () => [t(`chase.failed.${model}` as TextKey), ...cost]);
    // The result comes after this time at the latest, however slowly the stage draws.
    game.announceEnd(t('chase.escaped'), { resultMs: chase.escapeMs + SLOW_STAGE_MS });
    whenStalled(run, enemy.stage, game.showResult);
    enemy.stage?.escape(chase.escapeMs, () => run.after(GONE_MS, game.showResult));
  }
}

export const chaseGame = missionGame('chase.title', renderChase);
