import { CONFIG } from '../../foundation/config/config';
import { listen } from '../../foundation/events';
import { button, element } from '../../foundation/page/element';
import { loadImage } from '../../foundation/page/loading';
import { t } from '../../foundation/text/strings';
import { avatarUrl } from '../../game/avatar/avatar';
import { summary } from '../../game/chronicle/queries';
import { player } from '../../game/player/player';
import { editIcon } from '../../windows/pictures';
import { showNameEditor } from '../account/editor/name';
import { accountBlock } from '../account/editor/rows';
import { paintHpBar } from '../hud/health';
import { showPage } from '../page';
import { builtInFaces, showAvatarPicker } from './picker';
import { rankName, xpBar, xpText } from './progress';
import { wipeBlock } from './wipe';
import './profile.css';

/** The player's picture for an entry of the menu. */
export const avatarPicture = (): HTMLImageElement =>
  element('img', { class: 'avatar', attributes: { src: avatarUrl(), alt: '' } });

/** The button that shows the picture and changes it. */
function pictureButton() {
  const image = element('img', { class: 'avatar', attributes: { alt: '' } });
  const slot = element('span', { class: 'avatar-slot' }, image);
  const paint = () => loadImage(image, avatarUrl(), slot);
  paint();
  const made = button([slot, t('profile.pickPhoto')], () => showAvatarPicker(showProfile), { id: 'avatar-pick' });
  return { made, paint };
}

/** The button that shows the name and changes it. */
function nameButton() {
  const text = element('span');
  const made = button([text, editIcon()], showNameEditor, { id: 'profile-name' });
  return { made, paint: (name: string) => (text.textContent = name) };
}

/** The parts of the profile that depend on the player's places: health, rank and the rows. */
function standing() {
  const health = element('div', { id: 'profile-hp', class: 'hp-bar' }, element('div'));
  const rank = element('p');
  const list = element('dl', { class: 'profile-rows' });
  function paint(): void {
    paintHpBar(health, player.hp, player.max);
    rank.textContent = `${rankName()} · ${t('rankup.level', { level: player.level })}`;
    list.replaceChildren(...rows());
  }
  paint();
  return { health, rank, list, paint };
}

function rows(): HTMLElement[] {
  const { byType, places, owned } = summary();
  const values: Record<(typeof CONFIG.profile.rows)[number], string | number> = {
    rank: rankName(),
    level: player.level,
    xp: player.progress.next > 0 ? xpText() : player.xp,
    quests: Object.values(byType).reduce((sum, n) => sum + n, 0),
    places,
    owned,
  };
  return CONFIG.profile.rows.map((row) =>
    element('div', {}, element('dt', {}, t(`profile.${row}`)), element('dd', {}, String(values[row]))),
  );
}

export function showProfile(): void {
  // Loads the faces ahead: the picker is only one tap away.
  builtInFaces();
  const picture = pictureButton();
  const name = nameButton();
  const account = accountBlock();
  const { health, rank, list, paint } = standing();
  const opening = showPage(
    t('profile.title'),
    element('div', { class: 'profile-head' }, picture.made, element('div', {}, name.made, rank, health)),
    xpBar(),
    list,
    account.block,
    wipeBlock(() => opening.close()),
  );
  // What this page shows may change while it is open: in an editor over it, or on another device.
  listen('kestrine:avatar', picture.paint, opening.signal);
  listen('kestrine:auth', account.paint, opening.signal);
  listen('kestrine:reconciled', paint, opening.signal);
  opening.signal.addEventListener('abort', player.onNameChange(name.paint));
}
