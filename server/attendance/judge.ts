/** What a clock counts as. */
import type { ClockConfig } from '../../src/attendance/admin/records';
import {
  ClockMethodConfig,
  ClockResultEnum,
  ClockTypeEnum,
  type DeviceClockInfo,
} from '../../src/attendance/records';
import { asNumber } from '../../src/core/read';
import { MINUTE } from '../../src/core/time/durations';
import type { Clock } from './books';
import { type Shift, timeWorked } from './shifts';

const { GPS, WIFI } = ClockMethodConfig;
const { INVALID, NORMAL, LATE, EARLY_LEAVE, REMOTE } = ClockResultEnum;
/** Metres. */
const EARTH_RADIUS = 6_371_000;

export interface Attempt {
  clockType: number;
  at: number;
  info: DeviceClockInfo;
  /** The clocks of the same shift. */
  before: readonly Clock[];
}

/** Any of the places will do. */
export function judge(attempt: Attempt, shift: Shift, places: readonly ClockConfig[]) {
  const { info } = attempt;
  const accepting = (method: number) => places.filter(place => (place.clockMethod & method) !== 0);
  const isNear = accepting(GPS).some(place => isInRange(info, place));
  const isConnected = accepting(WIFI).some(place => isOnNetwork(info, place));
  const isField = places.some(place => place.allowRemoteClock === 1) && info.lat !== undefined;
  const elsewhere = isField ? REMOTE : INVALID;
  const isThere = attempt.clockType !== ClockTypeEnum.REMOTE && (isNear || isConnected);
  return {
    clockMethod: isConnected && !isNear ? WIFI : GPS,
    clockResult: isThere ? byTheTime(attempt, shift) : elsewhere,
  };
}

export const counts = ({ clockResult }: Clock) => clockResult !== INVALID;

function byTheTime({ clockType, at, before }: Attempt, shift: Shift): number {
  const { hours, lateGrace, earlyGrace, required } = shift;
  if (clockType === ClockTypeEnum.CHECK_IN) {
    // 09:00:59 is still nine o'clock.
    return hours && at >= hours.start + lateGrace + MINUTE ? LATE : NORMAL;
  }
  if (hours) return at < hours.end - earlyGrace ? EARLY_LEAVE : NORMAL;
  const start = before.find(clock => clock.clockType === ClockTypeEnum.CHECK_IN)?.clockTime ?? at;
  return timeWorked({ start, end: at }, shift) < required - earlyGrace ? EARLY_LEAVE : NORMAL;
}

function isInRange({ lat, lng }: DeviceClockInfo, config: ClockConfig): boolean {
  const [north, east] = [asNumber(config.locationLat), asNumber(config.locationLng)];
  if (lat === undefined || lng === undefined || north === undefined || east === undefined) {
    return false;
  }
  const radians = (degrees: number) => (degrees * Math.PI) / 180;
  const haversine = (degrees: number) => Math.sin(radians(degrees) / 2) ** 2;
  const arc =
    haversine(lat - north) +
    Math.cos(radians(lat)) * Math.cos(radians(north)) * haversine(lng - east);
  return 2 * EARTH_RADIUS * Math.asin(Math.sqrt(arc)) <= config.locationRange;
}

/** Whatever the group has named must fit: anybody can give a hotspot the office's name. */
function isOnNetwork(info: DeviceClockInfo, { wifiSsid, wifiMac }: ClockConfig): boolean {
  if (!wifiSsid && !wifiMac) return false;
  return (
    (!wifiSsid || info.wifiSsid === wifiSsid) &&
    (!wifiMac || (info.wifiMac !== undefined && macOf(info.wifiMac) === macOf(wifiMac)))
  );
}

/** An iPhone drops leading zeros; people type capitals and hyphens. */
const macOf = (text: string) =>
  text
    .trim()
    .toLowerCase()
    .split(/[:-]/)
    .map(pair => pair.padStart(2, '0'))
    .join('');
