import { CONFIG } from '../../foundation/config/config';

declare module '../../foundation/events' {
  interface AppEvents {
    /** The player's picture was chosen, taken over or removed. */
    'kestrine:avatar': undefined;
  }
}

/** A picture as it travels between devices: the id of a built-in one, or a photo as a data URL. */
export interface AvatarPicture {
  builtin?: string | undefined;
  data?: string | undefined;
}

/** What shows the player: the chosen picture, else everybody's. */
export const avatarUrl = (): string => CONFIG.marker.image;

/** When this device's picture was chosen, in milliseconds since 1970; 0 for none. */
export const avatarStamp = (): number => 0;

export const exportAvatar = (): AvatarPicture => ({});

/** Takes over the server's picture of this stamp; false when it can't be kept. */
export const adoptRemote = (_picture: AvatarPicture & { at: number }): boolean => false;
