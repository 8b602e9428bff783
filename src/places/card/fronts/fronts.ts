import { offerFront } from '../screen';
import { sharedFront } from './shared';
import { treasureFront } from './treasure';
import { wellFront } from './well';

export function wireMadeFronts(): void {
  offerFront('well', wellFront);
  offerFront('treasure', treasureFront);
  offerFront('custom', sharedFront);
}
