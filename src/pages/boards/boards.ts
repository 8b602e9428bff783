import { offerFront } from '../../places/card/screen';
import { wireBadge } from './badge';
import { boardFront } from './front';
import { followSignals } from './signals';

export function wireMissions(): void {
  offerFront('board', boardFront);
  followSignals();
  wireBadge();
}
