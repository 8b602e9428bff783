/*
 * Runs one felling in a place's card, from the intro to the loot. The strikes, the bar and the
 * meter share one mutable run, `tree`: each frame moves its marker, and each accepted strike
 * judges it, then updates the display from the result. The outcome is decided at once, while
 * sounds, vibration and the closing words follow on timers or when the stage reports the landing.
 */
import { CONFIG } from '../../foundation/config/config';
import { rezeg } from '../../foundation/device/haptics';
import { sentences } from '../../foundation/text/series';
import { t } from '../../foundation/text/strings';
import { poiKey } from '../../game/chronicle/key';
import { daypartNow, weatherNow } from '../../map/weather/now';
import type { CardContext, CardScreen } from '../../places/card/screen';
import type { MapPlace } from '../../places/types';
import { inLight } from '../../stages/scenery/pictures';
import { sfx } from '../../stages/sound/audio';
import { showBlow } from '../daily/blow';
import { takeLoot } from '../daily/loot';
import { jelzo } from '../daily/marker';
import { swingMeter } from '../daily/meter';
import { openActivity } from '../daily/play';
import { answerTouch, thumbButton } from '../daily/thumb';
import { ChopStage } from './chopstage';
import { csap, fa, type Hit, jegyezBukas, jegyezKesz, kezd, leng, mag, zsakmany } from './favagas';
import { IMPACT_MS } from './swing';
import { treeBar } from './treebar';

/** Milliseconds from one strike to the next. */
const REST_MS = 260;
/** From the last strike to the crack of the trunk. */
const CRACK_MS = 200;
/** From the tree's landing, or from the last strike, to the words that announce the outcome. */
const WORD_MS = { won: 400, lost: 500 };

const ACCURACY = { mely: 'good', gyenge: 'fair', melle: 'bad' } as const;

function feel(hit: Hit): void {
  sfx(hit === 'melle' ? 'pattan' : 'vag');
  if (hit === 'melle') rezeg('figyelem');
  else if (hit === 'mely') rezeg('kritikus');
  else rezeg('sebzes', 0.5);
}

/** The player fells the tree of the day by striking when the marker is in the gold. */
function renderFelling(place: MapPlace, host: HTMLElement, card: CardContext): void {
  const { run } = card;
  const { strikes, retryMin, art } = CONFIG.woodcut;
  const key = poiKey(place);
  const daypart = daypartNow();
  // Missing rain data counts as dry. The weather is read once, so a change during the run alters
  // neither the band nor the speed.
  const eso = (weatherNow().conditions.rain ?? 0) > 0;
  const tree = kezd(fa(key), { eso });
  const bar = treeBar(tree, strikes);
  const meter = swingMeter(tree.arany, tree.szel);
  // `strike` is hoisted and can be passed on here, but it reads `game`, so it must not run before
  // `openActivity` has returned.
  const chop = thumbButton(t('wood.chop'), 'thumb-button', strike);
  let began = 0;
  let restedAt = 0;

  const game = openActivity(host, card, {
    bar: bar.node,
    texts: {
      intro: sentences(
        t('wood.intro', { fa: t(`wood.tree.${tree.fa}`), n: tree.kell, s: strikes }),
        eso && t('wood.rain'),
        t('wood.rule', { n: retryMin }),
      ),
      howTo: t('wood.howto'),
      start: t('wood.start'),
    },
    controls: [meter.node, chop],
    keys: { ' ': strike, Enter: strike },
    build: (box) =>
      new ChopStage(box, {
        daypart,
        land: inLight(art.hatter, daypart),
        trunk: art[tree.fa],
        axe: art.fejsze,
        fa: tree.fa,
      }),
    begin() {
      // Kept so that `reward` can record the win with the same start time as this loss.
      began = Date.now();
      // Counted as lost from the start, in case the player leaves the run.
      jegyezBukas(key, began);
    },
    step(dt) {
      leng(tree, dt);
      // `csap` judges the same `jelzo` value, so the player is measured by the marker as last
      // shown.
      meter.set(jelzo(tree.fazis));
    },
  });
  answerTouch(game.box, strike);

  function strike(): void {
    const now = performance.now();
    if (!game.playing() || now < restedAt) return;
    // After a strike at 1000 ms, the next one counts from 1260 ms; earlier presses are dropped
    // without using up a strike.
    restedAt = now + REST_MS;
    const { talalat, allapot } = csap(tree);
    meter.stamp(ACCURACY[talalat]);
    showBlow(game, ACCURACY[talalat], t(`wood.hit.${talalat}`), '56%');
    game.log('');
    bar.paint();
    // `csap` has already deepened the cut: 3 of 4 gives 0.75. The cap matters when a weak cut
    // leads to an overshoot, as 4.5 of 4.
    game.stage?.csap(talalat, Math.min(1, tree.melyseg / tree.kell));
    // The stage lands the axe after the same delay, so sound and vibration meet the picture.
    run.after(IMPACT_MS, () => feel(talalat));
    // This must follow the stage's `csap`, which ignores blows once the tree has begun to fall.
    if (allapot === 'kidolt') fall();
    else if (allapot === 'erosebb') giveUp();
  }

  function fall(): void {
    game.decide('win', reward);
    game.log(t('wood.falling'));
    run.after(CRACK_MS, () => {
      sfx('reccsen');
      rezeg('reccsenes');
    });
    const land = () => {
      sfx('kidol');
      rezeg('kidoles');
      run.after(WORD_MS.won, () => game.announceEnd(t(`wood.won.${tree.fa}`)));
    };
    // The stage calls `land` after its creak and fall, about 1.95 seconds of its own time. Without
    // a stage it is called directly, so the win is still announced.
    if (game.stage) game.stage.kidol(land);
    else land();
  }

  function reward(): string[] {
    jegyezKesz(key, began);
    const loot = zsakmany(tree, mag(key));
    const nest = loot.targyak.madarfeszek ? t('wood.nest') : '';
    return [t(`wood.won.${tree.fa}`), ...takeLoot('wood', loot, nest)];
  }

  // Nothing is recorded here, since `begin` has already noted the loss.
  function giveUp(): void {
    game.decide('lose', () => [t('wood.lost'), t('wood.retry', { n: retryMin })]);
    run.after(WORD_MS.lost, () => game.announceEnd(t('wood.stronger')));
  }
}

export const woodcutScreen = (place: MapPlace): CardScreen => ({
  title: t('wood.title'),
  render: (host, card) => renderFelling(place, host, card),
});
