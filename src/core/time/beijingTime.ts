/** The server writes times as Beijing wall-clock text (UTC+8, no summer time), "YYYY-MM-DD HH:mm:ss". */
import { logWarn } from '../log';
import { toDateAndTime, twoDigits } from './calendar';
import { HOUR } from './durations';

const EARLIEST = Date.UTC(2020, 0, 1);
export const LATEST_TIME = Date.UTC(2100, 0, 1);

export function beijingTime(instant: number): string {
  return new Date(instant + 8 * HOUR).toISOString().slice(0, 19).replace('T', ' ');
}

export const beijingNow = () => beijingTime(Date.now());

/** The same text by the device's clock, as exact as it was. What is no such text stays as it is. */
export function onDeviceClock(beijingText = ''): string {
  const hasTime = /^\d{4}-\d{2}-\d{2}[ T]\d{2}:\d{2}/.test(beijingText);
  const instant = hasTime ? readInstant(beijingText, HOWEVER_OLD) : undefined;
  if (instant === undefined) return beijingText;
  const text = `${toDateAndTime(instant)}:${twoDigits(new Date(instant).getSeconds())}`;
  return text.slice(0, beijingText.length);
}

/** The instant of a stored send time: Beijing text, epoch milliseconds or any other date text; else now. */
export function parseBeijingTime(value: string | number | null | undefined): number {
  if (value === null || value === undefined || value === '') return Date.now();
  const instant = readInstant(value);
  if (instant !== undefined) return instant;
  logWarn('[parseBeijingTime] unparseable send_time, using Date.now():', String(value));
  return Date.now();
}

/** The same; undefined for what is no time between `earliest`, by default 2020, and 2100. */
export function readInstant(value: string | number, earliest = EARLIEST): number | undefined {
  const text = String(value).trim();
  const instant = /^\d+$/.test(text) ? Number(text) : Date.parse(withZone(text));
  return instant >= earliest && instant <= LATEST_TIME ? instant : undefined;
}

/** For `readInstant`. */
export const HOWEVER_OLD = 0;

/** The instant of a message in the database, which may be of any age. */
export const timeOfStored = (sendTime: string): number =>
  readInstant(sendTime, HOWEVER_OLD) ?? Date.now();

const WITHOUT_ZONE = /^(\d{4}-\d{2}-\d{2})[ T](\d{2}:\d{2}(:\d{2}(\.\d+)?)?)$/;
const withZone = (text: string) => text.replace(WITHOUT_ZONE, '$1T$2+08:00');
