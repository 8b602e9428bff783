import { nev } from '../../platform/platform';
import { CONFIG } from '../config/config';
import { enabled, urlFor } from './api';

export type ErrorKind = 'error' | 'promise';

/** The report of an uncaught error. It contains neither the account nor the device nor the player's position. */
export interface ClientErrorReport {
  k: ErrorKind;
  /** Message. */
  m: string;
  /** Address of the script, without query and fragment. */
  s: string;
  /** Line and column; 0 when unknown. */
  l: number;
  c: number;
  /** Version of the game. */
  v: string;
  /** Platform. */
  p: string;
}

const MAX_LENGTH = 600;

/**
 * Errors that aren't reported: those of other sites' scripts, lost connections (normal in this game) and harmless
 * browser notices.
 */
const ZAJ = new RegExp(
  [
    '^script error\\.?$',
    'resizeobserver loop',
    'failed to fetch',
    'networkerror',
    'load failed',
    'network error',
    'the network connection was lost',
    'aborterror',
    'the operation was aborted',
  ].join('|'),
  'i',
);

/** The reports sent in this run. */
export const naplo: ClientErrorReport[] = [];
const sent = new Set<string>();
let listening = false;

function isOwn(file: string): boolean {
  if (file === '') return true;
  try {
    // Not `origin`: it is "null" for every address of the installed app's own scheme.
    const { protocol, host } = new URL(file, location.href);
    return protocol === location.protocol && host === location.host;
  } catch {
    return false;
  }
}

function version(): string {
  const { version, number } = CONFIG.build;
  return (version || 'dev') + (number ? `+${number}` : '');
}

function beacon(url: string, content: string): boolean {
  try {
    return navigator.sendBeacon(url, content);
  } catch {
    return false;
  }
}

async function send(report: ClientErrorReport): Promise<void> {
  const url = urlFor('clientErrors');
  const body = JSON.stringify(report);
  if (beacon(url, body)) return;
  try {
    await fetch(url, { method: 'POST', body, keepalive: true, credentials: 'omit' });
  } catch {
    // A failed report mustn't cause another error.
  }
}

/** Reports an error to the server, each error only once per run. True if a report was sent. */
export function jelez(fajta: ErrorKind, uzenet?: string, fajl = '', sor = 0, oszlop = 0): boolean {
  const { enabled: wanted, maxPerSession } = CONFIG.errorReport;
  if (!wanted || !enabled()) return false;
  const message = (uzenet ?? '').slice(0, MAX_LENGTH).trim();
  if (message === '' || ZAJ.test(message) || !isOwn(fajl)) return false;
  const key = [fajta, message, fajl, sor].join('|');
  if (sent.has(key) || sent.size >= (maxPerSession || 10)) return false;
  sent.add(key);

  const [script = ''] = fajl.split(/[?#]/);
  const report = { k: fajta, m: message, s: script, l: sor, c: oszlop, v: version(), p: nev };
  naplo.push(report);
  void send(report);
  return true;
}

function textOf(thrown: unknown, otherwise: unknown): string {
  if (typeof thrown === 'string') return thrown;
  if (thrown instanceof Error && thrown.message) {
    const { name, message } = thrown;
    return name && name !== 'Error' ? `${name}: ${message}` : message;
  }
  try {
    return ((otherwise as { toString(): string } | null)?.toString() ?? '').replace(/^Uncaught\s+(Error:\s*)?/, '');
  } catch {
    // Some thrown values can't be turned into text.
    return '';
  }
}

function reportRejection(reason: unknown): void {
  const stack = reason instanceof Error ? String(reason.stack) : '';
  const [, file, line, column] = /(https?:\/\/\S+?):(\d+):(\d+)/.exec(stack) ?? [];
  jelez('promise', textOf(reason, reason), file, Number(line ?? 0), Number(column ?? 0));
}

/** Reports every uncaught error from now on. */
export function init(): void {
  if (listening || typeof window === 'undefined') return;
  listening = true;
  window.addEventListener('error', ({ error, message, filename, lineno, colno }) =>
    jelez('error', textOf(error, message), filename, lineno, colno),
  );
  window.addEventListener('unhandledrejection', ({ reason }) => reportRejection(reason));
}
