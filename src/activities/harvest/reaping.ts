import { CONFIG } from '../../foundation/config/config';
import { rezeg } from '../../foundation/device/haptics';
import { element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { poiKey } from '../../game/chronicle/key';
import { daypartNow, weatherNow } from '../../map/weather/now';
import type { CardContext, CardScreen } from '../../places/card/screen';
import type { MapPlace } from '../../places/types';
import { inLight } from '../../stages/scenery/pictures';
import { sfx } from '../../stages/sound/audio';
import { push } from '../../sync/sync';
import { takeLoot } from '../daily/loot';
import { jelzo } from '../daily/marker';
import { swingMeter } from '../daily/meter';
import { play } from '../daily/play';
import { type Hit, jegyezKesz, kezd, lep, mag, suhint, zsakmany } from './aratas';
import { fieldBar } from './fieldbar';
import { HarvestStage } from './harveststage';
import { onSwipe } from '../daily/swipe';

/** From the swing to what one hears of it. */
const CUT_MS = 70;
/** From the last row to the word about it. */
const WORD_MS = 450;
/** Clean swings in a row that are called out, and how many make a strong one. */
const CALLED = 3;
const STRONG = 5;

const STAMPS = { jo: 'good', ferde: 'fair', megakad: 'bad' } as const;
const LOOKS = { jo: 'foe', ferde: 'missed', megakad: '' };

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
  const button = element('button', { class: 'chop', attributes: { type: 'button' } }, t('harvest.swing'));
  let restedAt = 0;

  const game = play(host, card, {
    hud: bar.node,
    texts: {
      intro: [
        t('harvest.intro', { n: rendek, s: seconds }),
        szeles && t('harvest.wind'),
        eso && t('harvest.rain'),
        t('harvest.rule'),
      ]
        .filter(Boolean)
        .join(' '),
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
    // A run that is left has used up the field too.
    begin: () => jegyezKesz(key),
    step(dt) {
      lep(field, dt);
      meter.set(jelzo(field.fazis));
      bar.tick();
      if (field.allapot !== 'lejart') return;
      stop();
      end();
    },
  });
  onSwipe(game.box, () => ({ across: Math.max(32, 0.1 * game.box.clientWidth) }), swing);
  button.addEventListener('pointerdown', (event) => {
    event.preventDefault();
    swing();
  });

  function swing(): void {
    const now = performance.now();
    if (!game.playing || now < restedAt) return;
    restedAt = now + cooldownMs;
    const { talalat, allapot } = suhint(field);
    meter.stamp(STAMPS[talalat]);
    game.stage?.suhint(talalat, field.levagott);
    feel(talalat);
    bar.paint();
    if (allapot !== 'kesz') return;
    stop();
    run.after(WORD_MS, end);
  }

  function feel(hit: Hit): void {
    const { sorozat } = field;
    sfx('suhint');
    run.after(CUT_MS, () => sfx(hit === 'megakad' ? 'megakad' : 'arat'));
    if (hit === 'megakad') run.after(CUT_MS, () => rezeg('figyelem'));
    else rezeg(hit === 'jo' && sorozat % STRONG === 0 ? 'kritikus' : 'talalat');
    game.log('');
    // Quick swings would write over each other.
    game.box.querySelector('.battle-number')?.remove();
    const words = sorozat >= CALLED ? t('harvest.combo', { n: sorozat }) : t(`harvest.hit.${hit}`);
    game.rise(words, LOOKS[hit], '50%', '40%');
  }

  function stop(): void {
    game.stop(reward);
    button.disabled = true;
  }

  function end(): void {
    const { levagott } = field;
    const whole = levagott === rendek;
    game.stage?.vege();
    game.end(levagott > 0, t(whole ? 'harvest.allDone' : 'harvest.timeUp'), whole || !levagott ? undefined : 'find');
  }

  function reward(): string[] {
    const { levagott } = field;
    if (levagott === 0) return [t('harvest.nothing')];
    const loot = zsakmany(field, mag(key));
    const list = takeLoot(loot, 'harvest');
    void push();
    return [
      levagott === rendek ? t('harvest.won', { n: rendek }) : t('harvest.partial', { n: levagott, max: rendek }),
      list && t('harvest.loot', { list }),
      t('harvest.xp', { xp: loot.xp }),
      loot.hibatlan ? t('harvest.perfect') : '',
    ].filter(Boolean);
  }
}

export const harvestScreen = (place: MapPlace): CardScreen => ({
  title: t('harvest.title'),
  render: (host, card) => reap(place, host, card),
});
