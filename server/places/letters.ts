import type { Game } from '../core/game';
import { notifyPrefs } from '../world/devices';
import { placeName } from './names';

type Event = 'siege' | 'lost';

interface Letter {
  subject: (place: string) => string;
  text: (owner: string, rival: string, place: string) => string;
}

const en: Record<Event, Letter> = {
  siege: {
    subject: (place) => `Under siege: ${place}`,
    text: (owner, rival, place) =>
      `Hello ${owner},\n\n${rival} has won a trial at a place of yours: ${place}. It is yours until the siege succeeds; mercenaries make that harder.`,
  },
  lost: {
    subject: (place) => `Lost: ${place}`,
    text: (owner, rival, place) =>
      `Hello ${owner},\n\n${rival} took this place from you: ${place}. Win its trials again and it returns to you.`,
  },
};

const hu: typeof en = {
  siege: {
    subject: (place) => `Ostrom alatt: ${place}`,
    text: (owner, rival, place) =>
      `Szia, ${owner}!\n\n${rival} próbát nyert az egyik birtokodon: ${place}. Amíg az ostrom nem sikerül, a hely a tiéd; zsoldosokkal megnehezítheted a dolgát.`,
  },
  lost: {
    subject: (place) => `Elveszett: ${place}`,
    text: (owner, rival, place) =>
      `Szia, ${owner}!\n\n${rival} elvette tőled ezt a helyet: ${place}. Nyerd meg újra a próbáit, és visszatér hozzád.`,
  },
};

/** Tells an owner by mail, unless the owner wants no such mails. True when the mail went out. */
export function writeLetter(
  game: Game,
  event: Event,
  holding: { holder: string; name: string; type: string },
  rival: string,
): boolean {
  const owner = game.db.get<{ name: string; email: string; lang: string }>(
    'SELECT name, email, lang FROM accounts WHERE id = ?',
    [holding.holder],
  );
  if (!owner || !notifyPrefs(game, holding.holder).email) return false;
  const letter = (owner.lang === 'hu' ? hu : en)[event];
  const place = placeName(holding, owner.lang);
  game.mail({ to: owner.email, subject: letter.subject(place), text: letter.text(owner.name, rival, place) });
  return true;
}
