/*
 * Runs one round of reaping, from the card to the loot. One `field` object holds the state of the
 * round: each step advances it by the time passed, each swing is judged against it, and bar, meter
 * and stage are then updated from it. The round ends in `end`, either from the step when time has
 * run out or from the swing that finishes the work, and `reward` then reads the same object.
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
import { onSwipe } from '../daily/swipe';
import { thumbButton } from '../daily/thumb';
import { type Hit, jegyezKesz, kezd, lep, mag, suhint, zsakmany } from './aratas';
import { fieldBar } from './fieldbar';
import { HarvestStage } from './harveststage';

/** From the swing to the sound of the cut. */
const CUT_MS = 70;
/** From the last row to the words that announce the outcome. */
const WORD_MS = 450;
/** A streak is called out from this many clean swings on, and every `STRONG`th of them vibrates more strongly. */
const CALLED = 3;
const STRONG = 5;

/**
 * The meter's stamp and the words of a blow both take their grade from here, so the two agree for
 * each swing.
 */
const ACCURACY = { jo: 'good', ferde: 'fair', megakad: 'bad' } as const;

/** A field of ripe wheat: the player reaps it row by row, against the clock, when the marker is in the gold. */
function reap(place: MapPlace, host: HTMLElement, card: CardContext): void {
  const { run } = card;
  const { art, cooldownMs, seconds } = CONFIG.harvest;
  const key = poiKey(place);
  const daypart = daypartNow();
  const { rain = 0, wind = 0 } = weatherNow().conditions;
  const eso = rain > 0;
  const field = kezd({ eso, szel: wind });
  const { rendek, szeles } = field;
  const bar = fieldBar(field);
  const meter = swingMeter(field.zona, field.szel);
  // `swing` is hoisted and can be handed over here, although it reads `game`, which is assigned
  // further down. It must not be called before that assignment.
  const button = thumbButton(t('harvest.swing'), 'thumb-button', swing);
  // Zero lets the first swing through without a wait.
  let restedAt = 0;

  const game = openActivity(host, card, {
    bar: bar.node,
    texts: {
      intro: sentences(
        t('harvest.intro', { n: rendek, s: seconds }),
        szeles && t('harvest.wind'),
        eso && t('harvest.rain'),
        t('harvest.rule'),
      ),
      howTo: t('harvest.howto'),
      start: t('harvest.start'),
    },
    controls: [meter.node, button],
    keys: { ' ': swing, Enter: swing },
    build: (box) =>
      new HarvestStage(box, {
        daypart,
        rendek,
        szeles,
        land: inLight(art.hatter, daypart),
        scythe: art.kasza,
        sheaf: art.keve,
        wheat: art.sor,
      }),
    // Recorded at the start, since a run that the player leaves uses up the field, too.
    begin: () => jegyezKesz(key),
    // Time moves on before the marker is placed, so the meter shows the phase against which the
    // next swing is judged.
    step(dt) {
      lep(field, dt);
      meter.set(jelzo(field.fazis));
      bar.tick();
      if (field.allapot === 'lejart') end(0);
    },
  });
  // A swipe must cover a tenth of the box, but at least 32 pixels: 50 in a box 500 wide, 32 in one
  // 300 wide.
  onSwipe(game.box, () => ({ across: Math.max(32, 0.1 * game.box.clientWidth) }), swing);

  function swing(): void {
    const now = performance.now();
    // Button, keys and swipes all come through here and share one cooldown. A swing that comes too
    // early is dropped, not queued.
    if (!game.playing() || now < restedAt) return;
    restedAt = now + cooldownMs;
    const { talalat, allapot } = suhint(field);
    meter.stamp(ACCURACY[talalat]);
    // `levagott` is read only after the swing has been judged, so the stage learns of a row that
    // this swing cut.
    game.stage?.suhint(talalat, field.levagott);
    feel(talalat);
    bar.paint();
    if (allapot === 'kesz') end(WORD_MS);
  }

  function feel(hit: Hit): void {
    const { sorozat } = field;
    sfx('suhint');
    // The delay brings the sound close to the moment when the blade meets the wheat, `CUT` in the
    // scythe's own timing.
    run.after(CUT_MS, () => sfx(hit === 'megakad' ? 'megakad' : 'arat'));
    if (hit === 'megakad') run.after(CUT_MS, () => rezeg('figyelem'));
    else rezeg(hit === 'jo' && sorozat % STRONG === 0 ? 'kritikus' : 'talalat');
    game.log('');
    // From a streak of 3 on, the count replaces the words for the single hit.
    const words = sorozat >= CALLED ? t('harvest.combo', { n: sorozat }) : t(`harvest.hit.${hit}`);
    showBlow(game, ACCURACY[hit], words, '30%');
  }

  function end(wordMs: number): void {
    const { levagott } = field;
    const whole = levagott === rendek;
    // The outcome is decided at once; only the sheaves and the closing words wait for `wordMs`. Of
    // 12 rows, 12 make a win, 5 a find and 0 a loss.
    game.decide(whole ? 'win' : levagott > 0 ? 'find' : 'lose', reward);
    run.after(wordMs, () => {
      game.stage?.vege();
      game.announceEnd(t(whole ? 'harvest.allDone' : 'harvest.timeUp'));
    });
  }

  function reward(): string[] {
    const { levagott } = field;
    // Without a reaped row the function returns here, so no loot is taken.
    if (levagott === 0) return [t('harvest.nothing')];
    const whole = levagott === rendek;
    const told = whole ? t('harvest.won', { n: rendek }) : t('harvest.partial', { n: levagott, max: rendek });
    return [told, ...takeLoot('harvest', zsakmany(field, mag(key)))];
  }
}

export const harvestScreen = (place: MapPlace): CardScreen => ({
  title: t('harvest.title'),
  render: (host, card) => reap(place, host, card),
});
