import { CONFIG } from '../../foundation/config/config';
import { rezeg } from '../../foundation/device/haptics';
import { button, element } from '../../foundation/page/element';
import { t } from '../../foundation/text/strings';
import { player } from '../../game/player/player';
import { percent, shareOf } from '../../game/player/share';
import { daypartNow } from '../../map/weather/now';
import type { ScreenRun } from '../../places/card/run';
import type { CardScreen } from '../../places/card/screen';
import { sceneryUrl } from '../../stages/scenery/pictures';
import { sfx } from '../../stages/sound/audio';
import { artIcon } from '../../windows/pictures';
import { calmView } from '../calm/calm';
import { healthAfter } from './rule';
import './healing.css';

/** The length of the heart's animation and the first beat in it, as in the style sheet. */
const CYCLE_MS = 2400;
const BEAT_MS = 0.68 * CYCLE_MS;
/** If the next beat seems to be due sooner than this, it is the one that was just felt. */
const LEAST_WAIT_MS = 200;

/** Vibrates with each beat of the heart on the stage, until the returned function is called. */
function feelHeart(heart: Element, run: ScreenRun): () => void {
  const drawn = performance.now();
  let cancel: (() => void) | undefined;
  function wait(): void {
    // The animation starts a little later than `drawn`.
    const began = Number(heart.getAnimations().at(-1)?.startTime ?? drawn);
    const left = CYCLE_MS - ((performance.now() - began - BEAT_MS + CYCLE_MS) % CYCLE_MS);
    cancel = run.after(left < LEAST_WAIT_MS ? left + CYCLE_MS : left, () => {
      rezeg('szivdobbanas');
      wait();
    });
  }
  wait();
  return () => cancel?.();
}

/** Health comes back by the clock, also while the phone sleeps in a pocket. */
export const healScreen = (): CardScreen => ({
  title: t('heal.title'),
  render(host, { run, pop, close }) {
    const from = player.hp;
    const start = Date.now();
    const heart = artIcon('ui/sziv');
    const news = element('p', { class: 'calm-caption calm-plate', attributes: { role: 'status' } }, t('heal.progress'));
    const stage = element('div', { class: 'heal' }, heart, element('i'), element('i'), news);
    const level = element('i');
    let leave = pop;
    const stop = button(t('heal.stop'), () => leave(), { id: 'heal-stop' });
    host.append(
      calmView(
        sceneryUrl('apothecary', daypartNow()),
        stage,
        element('div', { class: 'heal-level' }, level),
        element('div', { class: 'buttons' }, stop),
      ),
    );

    function paint(): void {
      level.style.width = percent(shareOf(player.hp, player.max));
    }

    function heal(): void {
      const hp = healthAfter(from, player.max, Date.now() - start);
      if (hp > player.hp) player.set(hp);
      paint();
      if (player.hp >= player.max) finish();
    }

    function finish(): void {
      endSteps();
      endBeats();
      run.unlock();
      stage.classList.add('over');
      news.textContent = t('heal.done', { n: player.hp - from });
      sfx('find');
      leave = close;
      stop.textContent = t('heal.close');
      stop.className = 'main-button';
    }

    run.lock();
    run.explore();
    paint();
    const endSteps = run.every(Math.max(250, CONFIG.progress.heal.stepMs), heal);
    const endBeats = feelHeart(heart, run);
  },
});
