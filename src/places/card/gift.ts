import { rezeg } from '../../foundation/device/haptics';
import { push } from '../../sync/sync';
import { type NoticeOptions, showNotice } from '../../windows/notice/notice';

interface Gift extends Pick<NoticeOptions, 'art' | 'icon'> {
  title: string;
  line: string;
}

/** Shows what the open place has just given the player, and saves the game. `keepPoi`: the card stays open. */
export function tellGift({ line, ...gift }: Gift, keepPoi = true): void {
  rezeg('jutalom');
  showNotice({ ...gift, lines: [line], keepPoi });
  void push();
}
