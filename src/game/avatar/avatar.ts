import { CONFIG } from '../../foundation/config/config';
import { announce } from '../../foundation/events';
import { asText, registerClear, isRecord, storedRecord } from '../../foundation/stored';

declare module '../../foundation/events' {
  interface AppEvents {
    /** The player's picture was chosen or removed, also on another device. */
    'kestrine:avatar': undefined;
  }
}

/** A picture as devices exchange it: the id of a built-in one, or a photo as a data URL. */
export interface AvatarPicture {
  builtin?: string | undefined;
  data?: string | undefined;
}

interface AvatarRecord extends AvatarPicture {
  v: 1;
  at: number;
}

const { dir, ext, ids } = CONFIG.profile.avatars;

function recordOf(picture: { [K in keyof AvatarPicture]?: unknown }, at: number): AvatarRecord | undefined {
  const builtin = asText(picture.builtin);
  const data = asText(picture.data);
  // Both become part of an image's URL on the page, so anything unexpected is refused.
  if (/[^\w-]/.test(builtin) || !/^(data:image\/|$)/.test(data)) return undefined;
  if (builtin) return { v: 1, builtin, at };
  return data ? { v: 1, data, at } : undefined;
}

const record = storedRecord({
  name: 'avatar',
  read: (stored) => (isRecord(stored) ? recordOf(stored, Number(stored.at) || 0) : undefined),
});

function store(picture: AvatarPicture, at = Date.now()): boolean {
  const next = recordOf(picture, at);
  if (!next || !record.trySet(next)) return false;
  announce('kestrine:avatar');
  return true;
}

export const builtInUrl = (id: string): string => dir + id + ext;

/** The URL of the player's picture: the chosen one, or the default. */
export function avatarUrl(): string {
  const { builtin, data } = exportAvatar();
  return builtin ? builtInUrl(builtin) : (data ?? CONFIG.marker.image);
}

/** When this device's picture was chosen, in milliseconds since 1970; 0 for none. */
export const avatarStamp = (): number => record.get()?.at ?? 0;

export function exportAvatar(): AvatarPicture {
  const { builtin, data } = record.get() ?? {};
  return { builtin, data };
}

/** Chooses a built-in picture. False when none has this id or it can't be stored: the old picture then stays. */
export const setBuiltIn = (id: string): boolean => ids.some((known) => known === id) && store({ builtin: id });

/** Chooses a photo, given as a data URL. False when it is no image or can't be stored: the old picture then stays. */
export const setPhoto = (data: string): boolean => store({ data });

/** Takes over the server's picture, chosen at the time `at`. False when it can't be stored. */
export const adoptRemote = ({ at, ...picture }: AvatarPicture & { at: number }): boolean =>
  store(picture, at || Date.now());

export function clearAvatar(): void {
  record.clear();
  announce('kestrine:avatar');
}

registerClear(clearAvatar, 'avatar');
