import { wireRangCeremonia } from './ceremony';
import { wireDailyGift } from './gift';
import { wireNotices } from './notices';

/** Lines up what greets the player by itself. */
export function wireGreetings(): void {
  wireDailyGift();
  wireNotices();
  wireRangCeremonia();
}
