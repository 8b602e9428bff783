import { wireRangCeremonia } from './ceremony';
import { wireDailyGift } from './gift';
import { wireNotices } from './notices';

/** Registers the windows that greet the player: the daily gift, notices and new ranks. */
export function wireGreetings(): void {
  wireDailyGift();
  wireNotices();
  wireRangCeremonia();
}
