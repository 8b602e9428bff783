import { CONFIG } from '../../foundation/config/config';
import { isRecord, storedRecord } from '../../foundation/stored';

export type Channel = 'music' | 'battle' | 'sfx';
type Switches = Record<Channel, boolean>;

const stored = storedRecord<Switches>({
  name: 'audio',
  read: (value) =>
    isRecord(value) ? { music: isOn(value.music), battle: isOn(value.battle), sfx: isOn(value.sfx) } : undefined,
});

const isOn = (value: unknown) => value !== false;

const switches = () => stored.get() ?? { music: true, battle: true, sfx: true };

/** Whether the player has a channel switched on. */
export const enabled = (kind: Channel): boolean => CONFIG.audio.enabled && switches()[kind];

/** Whether the player has any channel switched on. */
export const anyEnabled = (): boolean => CONFIG.audio.enabled && Object.values(switches()).includes(true);

export const store = (kind: Channel, on: boolean): void => void stored.set({ ...switches(), [kind]: on });
