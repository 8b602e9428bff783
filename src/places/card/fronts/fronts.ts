import { registerFront } from '../screen';
import { sharedFront } from './shared';
import { treasureFront } from './treasure';
import { wellFront } from './well';

export function wireMadeFronts(): void {
  registerFront('well', wellFront);
  registerFront('treasure', treasureFront);
  registerFront('custom', sharedFront);
}
