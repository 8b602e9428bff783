import { button, fill } from '../../../foundation/page/element';
import { asText, isRecord } from '../../../foundation/stored';
import './providers.css';

export type ButtonFailure = 'no_account' | 'failed' | 'unavailable';

export interface ButtonOptions {
  onHiba?: (code: ButtonFailure, detail?: string) => void;
  /** The label, if the game draws the button itself. */
  felirat: string;
  /** Aborts when the window around the button closes; a later answer from the provider is dropped. */
  signal: AbortSignal;
}

/** The codes by which providers and phones report that the player cancelled the sign-in. */
const CANCELLED = new Set([
  'canceled',
  'popup_closed_by_user',
  'user_cancelled_authorize',
  'user_trigger_new_signin_flow',
]);

function reasonOf(failure: unknown): { code: string; detail: string } {
  const { code, error, message } = isRecord(failure) ? failure : {};
  return { code: asText(code) || asText(error), detail: asText(message) || asText(error) };
}

/** A button of the game's own. `obtain` asks the provider, within the tap; `deliver` gets the answer. */
export function ownButton<Proof>(
  kind: 'google-btn' | 'apple-btn',
  mark: Element,
  { felirat, onHiba, signal }: ButtonOptions,
  obtain: () => Promise<Proof | undefined>,
  deliver: (proof: Proof) => void,
): HTMLButtonElement {
  const made = button([mark, felirat], press, { class: `provider-btn ${kind}` });
  const isCurrent = () => !signal.aborted && made.isConnected;

  async function press(): Promise<void> {
    made.disabled = true;
    try {
      const proof = await obtain();
      if (proof && isCurrent()) deliver(proof);
    } catch (failure) {
      const { code, detail } = reasonOf(failure);
      if (isCurrent() && !CANCELLED.has(code)) onHiba?.(code === 'no_account' ? code : 'failed', detail);
    } finally {
      made.disabled = false;
    }
  }
  return made;
}

/** Runs `put`, which adds a button to the page, and returns whether the button is there afterwards. */
export async function placeButton(
  hely: HTMLElement,
  { onHiba, signal }: ButtonOptions,
  put: () => void | Promise<void>,
): Promise<boolean> {
  try {
    await put();
    return !signal.aborted;
  } catch {
    fill(hely);
    if (!signal.aborted) onHiba?.('unavailable');
    return false;
  }
}
