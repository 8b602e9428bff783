import { storedRecord } from '../stored';

// The form that the game server accepts.
const ACCEPTED = /^[\w-]{8,64}$/;

const stored = storedRecord<string>({
  name: 'device',
  read: (id) => (ACCEPTED.test(String(id)) ? String(id) : undefined),
  text: true,
});

let settled: string | undefined;

function newDeviceId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  const id = `d${Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')}`;
  stored.set(id);
  return id;
}

/** Tells the devices of an account apart. It is random, so it reveals nothing about the player or the hardware. */
export function deviceId(): string {
  settled ??= stored.get() ?? newDeviceId();
  return settled;
}
