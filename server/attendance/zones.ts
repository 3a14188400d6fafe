import { DAY } from '../../src/core/calendar';

const formatters = new Map<string, Intl.DateTimeFormat>();
export function toWallClock(instant: number, timeZone: string): number {
  const n = 'numeric';
  const f =
    formatters.get(timeZone) ??
    new Intl.DateTimeFormat('en-US', {
      timeZone,
      hourCycle: 'h23',
      year: n,
      month: n,
      day: n,
      hour: n,
      minute: n,
      second: n,
    });
  formatters.set(timeZone, f);
  const [m = 0, d = 0, y = 0, h = 0, mi = 0, s = 0] =
    f.format(instant).match(/\d+/g)?.map(Number) ?? [];
  return Date.UTC(y, m - 1, d, h, mi, s);
}
export function fromWallClock(w: number, zone: string): number {
  const by = (t: number) => w - (toWallClock(t, zone) - t);
  const [a, b] = [by(w - DAY), by(w + DAY)];
  return a === b || toWallClock(a, zone) === w || toWallClock(b, zone) !== w ? a : b;
}
export const isTimeZone = (zone: string) => Intl.supportedValuesOf('timeZone').includes(zone);
