import { type Child, element, fill } from '../../../foundation/page/element';
import { poiHeading } from '../../look';
import type { GeneratedPlace } from '../../types';
import { cover, leaveButton, refill } from '../parts';
import type { CardContext, CardFront } from '../screen';
import { storyBlock } from '../story';

interface MadeParts<Place> {
  cover: string;
  /** Shown on the picture. */
  name?: string;
  story: (place: Place) => string;
  /** What the place gives now, or what the player must do to get it. */
  offer: (place: Place, card: CardContext) => Child[];
}

/** The front of a place that nobody can own: its story, and what it offers. */
export function madeFront<Place extends GeneratedPlace>(place: Place, parts: MadeParts<Place>): CardFront {
  let shown: CardContext | undefined;
  let told = '';
  let story: HTMLElement;
  let body: HTMLElement;

  function paint(card: CardContext): void {
    const now = card.item as Place;
    const text = parts.story(now);
    if (text !== told || !story.firstChild) {
      fill(story, text !== '' && storyBlock(text, card.run, text === told));
      told = text;
    }
    const offers = element('div', {}, ...parts.offer(now, card));
    if (!offers.querySelector('button')) offers.append(leaveButton(card.close));
    refill(body, ...offers.childNodes);
  }

  return {
    title: poiHeading(place),
    renew: () => shown && !shown.run.over && paint(shown),
    render(host, card) {
      shown = card;
      story = element('div');
      body = element('div', { id: 'poi-body' });
      host.append(cover(parts.cover, poiHeading(place), [parts.name]), story, body);
      paint(card);
    },
  };
}
