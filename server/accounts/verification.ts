/** Picture captchas and SMS codes. Both expire and work once. */

import { randomInt } from 'node:crypto';
import type { DatabaseSync } from 'node:sqlite';
import { DAY, MINUTE } from '../../src/core/time/durations';
import { Refusal } from '../replies';
import { captchaPicture } from './captchaPicture';
import { limitGuesses } from './guesses';

/** What an SMS code is for. A code of one purpose does not serve another. */
export type Purpose = 'DEFAULT' | 'REGISTER' | 'FORGET_PASSWORD' | 'UPDATE_PHONE';

const CODE_LIFE = 5 * MINUTE;
/** Before a number whose code is still unused gets another: the phones' shortest countdown. */
const PAUSE = 30_000;
/** For each code. Four digits are soon guessed otherwise. */
const MAX_TRIES = 5;

export type Verification = ReturnType<typeof createVerification>;

export function createVerification(
  database: DatabaseSync,
  { now, nextId, log }: { now(): number; nextId(): string; log(line: string): void },
) {
  database.exec(`
    CREATE TABLE IF NOT EXISTS captchas (
      id TEXT PRIMARY KEY,
      answer TEXT NOT NULL,
      expires_at INTEGER NOT NULL
    );
    CREATE TABLE IF NOT EXISTS sms_codes (
      phone TEXT NOT NULL,
      purpose TEXT NOT NULL,
      code TEXT NOT NULL,
      expires_at INTEGER NOT NULL,
      tries INTEGER NOT NULL DEFAULT 0,
      PRIMARY KEY (phone, purpose)
    )`);
  const guesses = limitGuesses(database, now, {
    secret: 'code',
    tries: 10,
    within: DAY,
    refusal: '验证码错误次数过多，请明天再试',
  });

  return {
    newCaptcha(): { captchaId: string; image: string } {
      const captchaId = nextId();
      const answer = fourDigits();
      database.prepare('DELETE FROM captchas WHERE expires_at <= ?').run(now());
      database
        .prepare('INSERT INTO captchas VALUES (?, ?, ?)')
        .run(captchaId, answer, now() + CODE_LIFE);
      log(`Captcha: ${answer}`);
      return { captchaId, image: captchaPicture(answer) };
    },

    /** A wrong answer uses the captcha up as well. */
    checkCaptcha(id: string, answer: string): void {
      const captcha = database
        .prepare('DELETE FROM captchas WHERE id = ? RETURNING answer, expires_at')
        .get(id);
      if (!captcha || Number(captcha.expires_at) <= now()) {
        throw new Refusal('000211', '图形验证码已过期，请重新输入');
      }
      if (captcha.answer !== answer) throw new Refusal('000212', '图形验证码错误');
    },

    sendCode(phone: string, purpose: Purpose): void {
      const recent = database
        .prepare('SELECT 1 FROM sms_codes WHERE phone = ? AND purpose = ? AND expires_at > ?')
        .get(phone, purpose, now() + CODE_LIFE - PAUSE);
      if (recent) throw new Refusal('000214', '验证码发送过于频繁，请稍后再试');
      const code = fourDigits();
      database
        .prepare(
          `INSERT OR REPLACE INTO sms_codes (phone, purpose, code, expires_at) VALUES (?, ?, ?, ?)`,
        )
        .run(phone, purpose, code, now() + CODE_LIFE);
      log(`SMS to ${phone}: 【澄语】验证码 ${code}，5 分钟内有效。`);
    },

    /** Takes the code of any of the purposes. */
    useCode(phone: string, code: string, purposes: readonly Purpose[]): void {
      const sent = database
        .prepare(
          `UPDATE sms_codes SET tries = tries + 1
           WHERE phone = ? AND purpose IN (SELECT value FROM json_each(?))
             AND expires_at > ? AND tries < ? RETURNING purpose, code`,
        )
        .all(phone, JSON.stringify(purposes), now(), MAX_TRIES);
      // Where no code is left to guess, nobody guesses: somebody types one that came too late.
      if (sent.length > 0) guesses.count(phone);
      const right = sent.find(row => row.code === code);
      if (!right) throw new Refusal('000213', '短信验证码错误或已过期');
      database
        .prepare('DELETE FROM sms_codes WHERE phone = ? AND purpose = ?')
        .run(phone, String(right.purpose));
      guesses.forgive(phone);
    },

    /** For tests: what the person would read on the phone and in the picture. */
    lastCode(phone: string): string | undefined {
      const sent = database
        .prepare('SELECT code FROM sms_codes WHERE phone = ? ORDER BY expires_at DESC, rowid DESC')
        .get(phone);
      return sent && String(sent.code);
    },
    /** Without an id, of the newest captcha. */
    captchaAnswer(id?: string): string | undefined {
      const captcha = database
        .prepare('SELECT answer FROM captchas WHERE ?1 IS NULL OR id = ?1 ORDER BY id DESC')
        .get(id ?? null);
      return captcha && String(captcha.answer);
    },
  };
}

const fourDigits = () => String(randomInt(10_000)).padStart(4, '0');
