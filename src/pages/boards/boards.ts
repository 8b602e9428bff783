import { registerFront } from '../../places/card/screen';
import { wireBadge } from './badge';
import { boardFront } from './front';
import { followSignals } from './signals';

export function wireMissions(): void {
  registerFront('board', boardFront);
  followSignals();
  wireBadge();
}
