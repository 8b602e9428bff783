import { canReadStore, storedRecord } from '../../foundation/stored';
import { asDate, utcDate } from '../../game/player/daily';

const guide = storedRecord({ name: 'tutorial', read: asDate, text: true });
const safety = storedRecord({ name: 'safety', read: asDate, text: true });

/** Where the store can't be read, the guide and the advice count as seen: else they would open at every start. */
const isSet = (mark: typeof guide): boolean => mark.get() !== undefined || !canReadStore();

/** Whether the guide has been opened on this device, or wasn't needed. */
export const seen = (): boolean => isSet(guide);
export const markSeen = (): void => void guide.set(utcDate(Date.now()));

/** Whether the player has read the advice on safety in the street. */
export const safetySeen = (): boolean => isSet(safety);
export const markSafety = (): void => void safety.set(utcDate(Date.now()));
