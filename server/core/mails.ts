import { existsSync, mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Mail } from './game';

/** A line break in a mail's header would begin another header. */
export const oneLine = (text: string) => text.replace(/[\p{Cc}\p{Zl}\p{Zp}]+/gu, ' ');

/**
 * Mails aren't sent: each becomes a text file in the outbox. They hold secret links, and who plays where, so the log only
 * names the file.
 */
export function outbox(dataFolder: string | undefined, log: (line: string) => void): (mail: Mail) => void {
  const folder = dataFolder && join(dataFolder, 'outbox');
  const last =
    folder && existsSync(folder) ? Math.max(0, ...readdirSync(folder).map((file) => parseInt(file) || 0)) : 0;
  let number = last;

  return ({ to, subject, text }) => {
    // A game in memory has nobody to write to.
    if (!folder) return;
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    number += 1;
    const file = join(folder, `${String(number).padStart(6, '0')}.txt`);
    writeFileSync(file, `To: ${to}\nSubject: ${oneLine(subject)}\n\n${text}\n`, { mode: 0o600, flag: 'wx' });
    log(`A new mail: ${file}`);
  };
}
