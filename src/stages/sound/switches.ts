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

/** Whether the player lets a channel sound. */
export const enabled = (kind: Channel): boolean => CONFIG.audio.enabled && switches()[kind];

/** Whether the player lets anything sound. */
export const anyEnabled = (): boolean => CONFIG.audio.enabled && Object.values(switches()).includes(true);

export const store = (kind: Channel, on: boolean): void => void stored.set({ ...switches(), [kind]: on });
