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
import { ChopStage } from './chopstage';
import { csap, fa, type Hit, jegyezBukas, jegyezKesz, kezd, leng, mag, zsakmany } from './favagas';
import { IMPACT_MS } from './swing';
import { treeBar } from './treebar';

/** Milliseconds from one strike to the next. */
const REST_MS = 260;
const CRACK_MS = 200;
/** From the landing, or from the last strike, to the word about it. */
const WORD_MS = { won: 400, lost: 500 };

const STAMPS = { mely: 'good', gyenge: 'fair', melle: 'bad' } as const;
const LOOKS = { mely: 'foe', gyenge: 'missed', melle: '' };

/** The tree of the day stands there; the player fells it by striking when the marker is in the gold. */
function fell(place: MapPlace, host: HTMLElement, card: CardContext): void {
  const { run } = card;
  const { strikes, retryMin, art } = CONFIG.woodcut;
  const key = poiKey(place);
  const daypart = daypartNow();
  const eso = (weatherNow().conditions.rain ?? 0) > 0;
  const tree = kezd(fa(key), { eso });
  const bar = treeBar(tree, strikes);
  const meter = swingMeter(tree.arany, tree.szel);
  const chop = element('button', { class: 'chop thumb-button', attributes: { type: 'button' } }, t('wood.chop'));
  let began = 0;
  let restedAt = 0;

  const game = play(host, card, {
    hud: bar.node,
    texts: {
      intro: [
        t('wood.intro', { fa: t(`wood.tree.${tree.fa}`), n: tree.kell, s: strikes }),
        eso && t('wood.rain'),
        t('wood.rule', { n: retryMin }),
      ]
        .filter(Boolean)
        .join(' '),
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
      began = Date.now();
      // A run that is left counts as lost.
      jegyezBukas(key, began);
    },
    step(dt) {
      leng(tree, dt);
      meter.set(jelzo(tree.fazis));
    },
  });
  for (const target of [chop, game.box]) {
    target.addEventListener('pointerdown', (event) => {
      event.preventDefault();
      strike();
    });
  }

  function strike(): void {
    const now = performance.now();
    if (!game.playing || now < restedAt) return;
    restedAt = now + REST_MS;
    const { talalat, allapot } = csap(tree);
    meter.stamp(STAMPS[talalat]);
    game.stage?.csap(talalat, Math.min(1, tree.melyseg / tree.kell));
    run.after(IMPACT_MS, () => feel(talalat));
    if (allapot === 'kidolt') fall();
    else if (allapot === 'erosebb') giveUp();
  }

  function feel(hit: Hit): void {
    sfx(hit === 'melle' ? 'pattan' : 'vag');
    if (hit === 'melle') rezeg('figyelem');
    else if (hit === 'mely') rezeg('kritikus');
    else rezeg('sebzes', 0.5);
    game.log('');
    // Quick strikes would write over each other.
    game.box.querySelector('.battle-number')?.remove();
    game.rise(t(`wood.hit.${hit}`), LOOKS[hit], '50%', '56%');
    bar.paint();
  }

  function fall(): void {
    stop(reward);
    game.log(t('wood.falling'));
    run.after(CRACK_MS, () => {
      sfx('reccsen');
      rezeg('reccsenes');
    });
    const land = () => {
      sfx('kidol');
      rezeg('kidoles');
      run.after(WORD_MS.won, () => game.end(true, t(`wood.won.${tree.fa}`)));
    };
    if (game.stage) game.stage.kidol(land);
    else land();
  }

  function reward(): string[] {
    jegyezKesz(key, began);
    const loot = zsakmany(tree, mag(key));
    const list = takeLoot(loot, 'woodcut');
    void push();
    return [
      t(`wood.won.${tree.fa}`),
      list && t('wood.loot', { list }),
      t('wood.xp', { xp: loot.xp }),
      loot.hibatlan ? t('wood.perfect') : '',
      loot.targyak.madarfeszek ? t('wood.nest') : '',
    ].filter(Boolean);
  }

  function giveUp(): void {
    stop(() => [t('wood.lost'), t('wood.retry', { n: retryMin })]);
    run.after(WORD_MS.lost, () => game.end(false, t('wood.stronger')));
  }

  function stop(outcome: () => string[]): void {
    game.stop(outcome);
    chop.disabled = true;
  }
}

export const woodcutScreen = (place: MapPlace): CardScreen => ({
  title: t('wood.title'),
  render: (host, card) => fell(place, host, card),
});
