import { rezeg } from '../../foundation/device/haptics';
import { push } from '../../sync/sync';
import { showNotice } from '../../windows/notice/notice';

interface Gift {
  icon: 'coin' | 'elixir';
  title: string;
  line: string;
}

/** Tells what the open place has just given the player, and saves it. `keepPoi`: the card stays open. */
export function tellGift({ icon, title, line }: Gift, keepPoi = true): void {
  rezeg('jutalom');
  showNotice({ icon, title, lines: [line], keepPoi });
  void push();
}
