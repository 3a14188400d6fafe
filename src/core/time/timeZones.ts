/**
 * Clocks of other zones. A wall time is what such a clock shows, written as if it were an instant of
 * UTC, so that days and weekdays can be reckoned without the zone. An unknown zone is the device's.
 */
import { DAY } from './durations';

export const deviceZone = () => new Intl.DateTimeFormat().resolvedOptions().timeZone;

export function toWallTime(instant: number, zone: string): number {
  const [before, after] = offsetsAround(instant, zone);
  return instant + (before === after ? before : offsetAt(instant, zone));
}

/** A time that the clocks skip moves on; one that they show twice is the first. */
export function toInstant(wallTime: number, zone: string): number {
  const [before, after] = offsetsAround(wallTime, zone);
  const [early, late] = [wallTime - before, wallTime - after];
  const fits = (instant: number) => toWallTime(instant, zone) === wallTime;
  return early === late || fits(early) || !fits(late) ? early : late;
}

export const dateKeyIn = (instant: number, zone: string) =>
  new Date(toWallTime(instant, zone)).toISOString().slice(0, 10);

interface Clock {
  formatter: Intl.DateTimeFormat;
  /** By the number of the day of UTC that they begin: asking the formatter is slow. */
  offsets: Map<number, number>;
}

const clocks = new Map<string, Clock>();
/** More than there are zones: events can name any text as theirs, and each clock takes memory. */
const MOST_CLOCKS = 1000;

/** A good day before and after: no zone changes its clocks twice in between. */
function offsetsAround(time: number, zone: string): [number, number] {
  const { offsets } = clockOf(zone);
  const onDay = (day: number) => {
    const offset = offsets.get(day) ?? offsetAt(day * DAY, zone);
    offsets.set(day, offset);
    return offset;
  };
  const day = Math.floor(time / DAY);
  return [onDay(day - 1), onDay(day + 2)];
}

function offsetAt(instant: number, zone: string): number {
  const shown = clockOf(zone).formatter.format(instant).match(/\d+/g) ?? [];
  const [month = 0, day, year = 0, hour = 0, minute, second] = shown.map(Number);
  const wholeSeconds = Math.floor(instant / 1000) * 1000;
  return Date.UTC(year, month - 1, day, hour % 24, minute, second) - wholeSeconds;
}

function clockOf(zone: string): Clock {
  const known = clocks.get(zone);
  if (known) return known;
  if (clocks.size >= MOST_CLOCKS) clocks.clear();
  const clock = { formatter: formatterFor(zone), offsets: new Map() };
  clocks.set(zone, clock);
  return clock;
}

/** "3/7/2025, 09:30:00" */
function formatterFor(timeZone: string | undefined): Intl.DateTimeFormat {
  try {
    return new Intl.DateTimeFormat('en-US', {
      timeZone: timeZone || undefined,
      hourCycle: 'h23',
      year: 'numeric',
      month: 'numeric',
      day: 'numeric',
      hour: '2-digit',
      minute: '2-digit',
      second: '2-digit',
    });
  } catch (error) {
    if (!timeZone) throw error;
    return formatterFor(undefined);
  }
}
