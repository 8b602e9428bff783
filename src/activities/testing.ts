import { afterEach, beforeAll, beforeEach, vi } from 'vitest';
import { isLoggedIn } from '../foundation/client/auth';
import { closePoiPopup } from '../places/card/card';
import { fetchParts } from '../windows/part';

/** Lets a signed-in player play by the test's own clock. The file mocks the sign-in with `spy`. */
export function playByClock(): void {
  // By the clock nothing comes from outside.
  beforeAll(() => fetchParts());
  beforeEach(() => {
    vi.mocked(isLoggedIn).mockReturnValue(true);
    vi.useFakeTimers({
      toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout', 'Date', 'performance'],
    });
  });
  afterEach(() => {
    closePoiPopup();
    vi.useRealTimers();
  });
}
