/** The server writes times as Beijing wall-clock text (UTC+8, no summer time), "YYYY-MM-DD HH:mm:ss". */
import { logWarn } from './log';

const EIGHT_HOURS = 8 * 60 * 60 * 1000;
const EARLIEST = Date.UTC(2020, 0, 1);
export const LATEST_TIME = Date.UTC(2100, 0, 1);

export function beijingTime(instant: number): string {
  return new Date(instant + EIGHT_HOURS).toISOString().slice(0, 19).replace('T', ' ');
}

export const beijingNow = () => beijingTime(Date.now());

/** The instant of a stored send time: Beijing text, epoch milliseconds or any other date text; else now. */
export function parseBeijingTime(value: string | number | null | undefined): number {
  if (value === null || value === undefined || value === '') return Date.now();
  const text = String(value).trim();
  for (const instant of [fromWallClock(text), fromDigits(text), Date.parse(text)]) {
    if (instant >= EARLIEST && instant <= LATEST_TIME) return instant;
  }
  logWarn('[parseBeijingTime] unparseable send_time, using Date.now():', text);
  return Date.now();
}

function fromWallClock(text: string): number {
  if (!/^\d{4}-\d{2}-\d{2} \d{2}:\d{2}:\d{2}$/.test(text)) return Number.NaN;
  return Date.parse(`${text.replace(' ', 'T')}+08:00`);
}

const fromDigits = (text: string) => (/^\d+$/.test(text) ? Number(text) : Number.NaN);
