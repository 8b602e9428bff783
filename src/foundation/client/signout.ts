import { isRecord, storedRecord } from '../stored';

export type LogoutReason = 'replaced' | 'banned';

interface SignOut {
  why: LogoutReason;
  /** Whether any tab has told the player. Tabs that open later needn't repeat it. */
  told: boolean;
}

const signOut = storedRecord<SignOut>({
  name: 'signout',
  read: (stored) =>
    isRecord(stored) && (stored.why === 'replaced' || stored.why === 'banned')
      ? { why: stored.why, told: stored.told === true }
      : undefined,
});

/** Whether this tab has had a signed-in player since it last told anybody the reason for a forced logout. */
const played = storedRecord<boolean>({ name: 'played', tab: true, read: (stored) => stored === true || undefined });

/** Notes that this tab has a signed-in player. */
export const notePlayer = (): void => void played.set(true);

/** Stores the reason for a forced logout, so that the player is told even after a reload. */
export const noteSignOut = (why: LogoutReason): void => void signOut.set({ why, told: false });

/** To be called when somebody has signed in again. */
export const forgetSignOut = signOut.clear;

/** The reason for the last forced logout, as long as nobody has signed in again. */
export const signOutReason = (): LogoutReason | undefined => signOut.get()?.why;

/**
 * The reason for a forced logout, or null. A tab where the player was signed in gets the reason once; any other tab
 * gets it only if no tab has told the player yet.
 */
export function kiesesOka(): LogoutReason | null {
  const last = signOut.get();
  if (!last || (last.told && !played.get())) return null;
  played.clear();
  signOut.set({ ...last, told: true });
  return last.why;
}
