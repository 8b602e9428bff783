/*
 * Runs the chase in the browser: strokes and throws from buttons, keys and swipes change one
 * shared chase object, and sound, vibration, words and pictures answer them. Each step moves that
 * object on, handles a switch just passed, announces the next one and repaints, so the bar, the
 * buttons and the stage read the same state. A run is noted as lost when it begins, and a catch is
 * noted over it with the same start time. The chase ends in the step that finds its state is no
 * longer 'hajt'.
 */
import { CONFIG } from '../../foundation/config/config';
import { rezeg } from '../../foundation/device/haptics';
import { element } from '../../foundation/page/element';
import { sentences } from '../../foundation/text/series';
import { t } from '../../foundation/text/strings';
import { poiKey } from '../../game/chronicle/key';
import { daypartNow, weatherNow } from '../../map/weather/now';
import type { CardContext, CardScreen } from '../../places/card/screen';
import type { MapPlace } from '../../places/types';
import { sfx } from '../../stages/sound/audio';
import { takeLoot } from '../daily/loot';
import { openActivity } from '../daily/play';
import { onSwipe } from '../daily/swipe';
import { thumbButton } from '../daily/thumb';
import {
  aktivValto,
  isGolden,
  jegyezBukas,
  jegyezKesz,
  kezd,
  lep,
  mag,
  nyom,
  type Stroke,
  type TrackSwitch,
  valt,
  zsakmany,
} from './hajtany';
import { HandcarStage } from './handcarstage';
import { raceBar } from './racebar';
import './racing.css';

/** How long the different words stay over the picture. */
const WORD_MS = 1100;
const GO_MS = 900;
const SWITCH_MS = 1500;
const WRONG_MS = 1600;
/** From the clang of the wagon to the fanfare. */
const CLANG_MS = 260;
/** Metres between the joints of the rails, and the speed from which they rattle. */
const JOINT = 12.5;
const RATTLE = 2;
/** The player is praised each time this many good strokes have followed one another. */
const STREAK = 5;

/** Tells the player whether to throw a switch, so as to follow the wagon. */
const switchAdvice = ({ allas, kitero }: TrackSwitch): string =>
  t(allas === kitero ? 'handcar.switch.fine' : 'handcar.switch.ahead');

/** The arrow stands above its word, also where there is room beside it. */
const strokeButton = (text: string, press: () => void) => thumbButton(text.replace(' ', '\n'), 'pump', press);

/** A wagon rolls away; the player pumps after it, and throws the switches behind it. */
function race(place: MapPlace, host: HTMLElement, card: CardContext): void {
  // The handlers below use `game` before its declaration; this works because they run only after
  // `openActivity` has returned.
  const { seconds, retryMin } = CONFIG.handcar;
  const station = poiKey(place);
  const seed = mag(station);
  // Weather without a rain value counts as dry.
  const eso = (weatherNow().conditions.rain ?? 0) > 0;
  const chase = kezd({ eso, seed });
  const bar = raceBar(chase);
  const [down, up] = [() => pump('le'), () => pump('fel')];
  const strokes = { le: strokeButton(t('handcar.down'), down), fel: strokeButton(t('handcar.up'), up) };
  const switchButton = thumbButton(t('handcar.switch'), 'points', throwSwitch);
  let began = 0;
  let joint = 0;
  // The switch last announced, compared as an object and not by its place on the line.
  let announced: TrackSwitch | undefined;

  const game = openActivity(host, card, {
    bar: bar.node,
    texts: {
      intro: sentences(
        t('handcar.intro', { s: seconds }),
        eso && t('handcar.rain'),
        t('handcar.rule', { n: retryMin }),
      ),
      howTo: t('handcar.howto'),
      start: t('handcar.start'),
    },
    controls: [element('div', { class: 'game-keys race-keys' }, strokes.le, switchButton, strokes.fel)],
    keys: {
      ArrowDown: down,
      s: down,
      ArrowUp: up,
      w: up,
      ' ': throwSwitch,
      Enter: throwSwitch,
      ArrowLeft: throwSwitch,
      ArrowRight: throwSwitch,
    },
    build: (box) => new HandcarStage(box, { daypart: daypartNow(), run: chase, seed }),
    begin() {
      began = Date.now();
      // Counted as lost from the start, in case the player leaves the run.
      jegyezBukas(station, began);
      game.say(t('handcar.go'), GO_MS);
    },
    step,
  });
  game.box.classList.add('race-stage');
  const reach = () => {
    // At least 28 pixels, else 6% of the height: a box 600 high asks for 36 upright and 57.6
    // across, one 400 high for 28 and 44.8.
    const upright = Math.max(28, 0.06 * game.box.clientHeight);
    return { upright, across: 1.6 * upright };
  };
  onSwipe(game.box, reach, (where) => {
    if (where === 'across') throwSwitch();
    else pump(where === 'down' ? 'le' : 'fel');
  });
  // The first paint comes before any step, so that the switch button starts out disabled if no
  // switch is in reach.
  paint();

  function paint(): void {
    bar.paint();
    // Once the stroke is made nothing is due, so both buttons lose their highlight until the next
    // one.
    const due = chase.nyomta ? undefined : chase.vege;
    for (const [stroke, { classList }] of Object.entries(strokes)) {
      classList.toggle('due', stroke === due);
      classList.toggle('golden', stroke === due && isGolden(chase));
    }
    const next = aktivValto(chase);
    switchButton.disabled = !next;
    switchButton.classList.toggle('golden', next !== undefined && next.allas !== next.kitero);
  }

  function step(dt: number): void {
    // The chase moves first; all that follows in this step must see its new position.
    const { valto } = lep(chase, dt);
    if (valto) pass(valto.jo);
    announceSwitch();
    // From 24.9 to 25.1 metres the count goes from 1 to 2, and the rails sound once. It is also
    // kept up at low speed, or a joint passed slowly would be heard later, between joints.
    const passed = Math.floor(chase.sp / JOINT);
    if (passed !== joint && chase.v > RATTLE) sfx('zakatol');
    joint = passed;
    paint();
    if (chase.allapot !== 'hajt') finish();
  }

  function pass(isRight: boolean): void {
    if (isRight) {
      game.say(t('handcar.switch.ok'), WORD_MS);
      return;
    }
    sfx('megakad');
    rezeg('figyelem');
    game.stage?.raz(0.3);
    game.say(t('handcar.switch.wrong'), WRONG_MS);
  }

  /** Announces each switch once, as soon as it can be thrown. */
  function announceSwitch(): void {
    const next = aktivValto(chase);
    if (next && next !== announced) {
      announced = next;
      game.say(switchAdvice(next), SWITCH_MS);
      logSwitch(next);
      if (next.allas !== next.kitero) rezeg('figyelem');
    } else if (!next && announced?.dontes !== undefined) {
      announced = undefined;
      game.log(t('handcar.howto'));
    }
  }

  // Also called after a throw, because the advice turns round with `allas`.
  function logSwitch(next: TrackSwitch): void {
    game.log(sentences(t(next.kitero ? 'handcar.wagon.branch' : 'handcar.wagon.main'), switchAdvice(next)));
  }

  function pump(stroke: Stroke): void {
    if (!game.playing()) return;
    const hit = nyom(chase, stroke);
    // Read after `nyom`, which judges the stroke. With 5 the praise comes at 5, 10, 15; the test
    // for 'jo' matters because 0 % 5 is 0 too.
    const isStreak = hit === 'jo' && chase.sorozat % STREAK === 0;
    game.stage?.mozdul(hit);
    sfx(hit === 'ures' ? 'megakad' : 'pumpal');
    if (hit === 'ures') {
      rezeg('figyelem');
      game.say(t('handcar.kick'), WORD_MS);
    } else rezeg(isStreak ? 'kritikus' : 'talalat');
    if (isStreak) game.say(t('handcar.combo', { n: chase.sorozat }), WORD_MS);
    paint();
  }

  function throwSwitch(): void {
    // Outside play `valt` is not called at all, so a stray key cannot move a switch.
    const thrown = game.playing() && valt(chase);
    if (!thrown) return;
    sfx('valto');
    rezeg('talalat');
    game.say(t(thrown.allas === thrown.kitero ? 'handcar.switch.set' : 'handcar.switch.flip'), WORD_MS);
    logSwitch(thrown);
    paint();
  }

  function finish(): void {
    // Every end other than a catch is a loss; the loss itself was already noted at the start.
    if (chase.allapot !== 'elkapta') {
      game.decide('lose', () => [t('handcar.escaped'), t('handcar.retry', { n: retryMin })]);
      game.announceEnd(t('handcar.lost'));
      return;
    }
    // The reward is handed over as a function, so the loot is not taken on this line.
    game.decide('win', reward);
    sfx('elkap');
    game.stage?.raz(0.18);
    game.announceEnd(t('handcar.caught'), { soundMs: CLANG_MS });
  }

  function reward(): string[] {
    // Without this the loss noted at the start would stand.
    jegyezKesz(station, began);
    const loot = zsakmany(chase, seed);
    const gem = loot.targyak.dragako ? t('handcar.gem') : '';
    return [t('handcar.won', { s: Math.round(chase.t) }), ...takeLoot('handcar', loot, gem)];
  }
}

export const handcarScreen = (place: MapPlace): CardScreen => ({
  title: t('handcar.title'),
  render: (host, card) => race(place, host, card),
});
