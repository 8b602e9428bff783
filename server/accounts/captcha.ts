import { createHmac, randomBytes, randomInt, timingSafeEqual } from 'node:crypto';
import type { CaptchaQuestion } from '../../src/foundation/client/wire';
import { Refusal } from '../core/refusal';

const LIFE_MS = 15 * 60_000;
/** How many used tickets are remembered: more than newcomers use before a ticket expires. */
const REMEMBERED = 10_000;

export interface Captcha {
  ask(): CaptchaQuestion;
  /** Refuses a registration without the right answer. A ticket can be used only once, even if the answer was wrong. */
  check(ticket: string, answer: string): void;
}

/**
 * The sum that newcomers work out when they register. Its ticket carries the answer, signed, so the server only has to
 * remember the used tickets.
 */
export function createCaptcha(now: () => number): Captcha {
  const secret = randomBytes(32);
  const used = new Set<string>();
  const sign = (question: string) => createHmac('sha256', secret).update(question).digest();

  function redeem(ticket: string): number | undefined {
    const [question = '', signature = ''] = ticket.split('.');
    const given = Buffer.from(signature, 'base64url');
    const expected = sign(question);
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return undefined;
    const [sum, expires] = question.split('-').map(Number);
    if (!expires || expires <= now() || used.has(question)) return undefined;
    used.add(question);
    const [oldest = question] = used;
    if (used.size > REMEMBERED) used.delete(oldest);
    return sum;
  }

  return {
    ask() {
      const [a, b] = [randomInt(1, 10), randomInt(1, 10)];
      const question = `${a + b}-${now() + LIFE_MS}-${randomBytes(9).toString('hex')}`;
      return { enabled: true, a, b, token: `${question}.${sign(question).toString('base64url')}` };
    },
    check(ticket, answer) {
      if (!ticket || !answer.trim()) throw new Refusal(422, 'captcha_failed', { reason: 'missing' });
      const sum = redeem(ticket);
      if (sum === undefined) throw new Refusal(422, 'captcha_failed', { reason: 'expired' });
      if (Number(answer) !== sum) throw new Refusal(422, 'captcha_failed', { reason: 'wrong' });
    },
  };
}
