/** The head office's group, and the weeks that its people have behind them. */
import { DEFAULT_ATTENDANCE_RULE, DEFAULT_TIMEZONE } from '../../src/attendance/admin/records';
import { ClockMethodConfig, ClockTypeEnum } from '../../src/attendance/records';
import { addDays } from '../../src/core/time/calendar';
import { DAY, MINUTE } from '../../src/core/time/durations';
import type { Context } from '../context';
import type { Seed } from '../feature';
import { addressOf } from '../maps/city';
import { type Books, keyOf, type Worker } from './books';
import { OFFICE } from './office';
import { workDateAt } from './shifts';
import { timeClockOf } from './timeClock';

const PAST_DAYS = 40;
/** The others are left for an administrator to add. */
const MEMBERS = 6;
const HOLIDAYS = { '01-01': '元旦', '05-01': '劳动节', '10-01': '国庆节' };

export function seedAttendance(context: Context, books: Books, seed: Seed): void {
  const { nextId } = context;
  const { tenantId } = seed.company;
  const today = workDateAt(context.now(), { timezone: DEFAULT_TIMEZONE });
  const past = seed.hasHistory ? PAST_DAYS : 0;
  const { id: groupId } = books.groups.put({
    id: nextId(),
    tenantId,
    name: '总部考勤组',
    clockType: 1,
    effectiveDate: addDays(today, -past),
    expireDate: null,
    lateBufferMinutes: 5,
    earlyLeaveBufferMinutes: 0,
    timezone: DEFAULT_TIMEZONE,
    enabledMark: 1,
    description: '上海总部，周一至周五',
    rule: DEFAULT_ATTENDANCE_RULE,
    config: {
      clockMethod: ClockMethodConfig.GPS + ClockMethodConfig.WIFI,
      wifiSsid: OFFICE.wifi.ssid,
      wifiMac: OFFICE.wifi.bssid,
      locationAddress: addressOf(OFFICE.position),
      locationLat: String(OFFICE.position.latitude),
      locationLng: String(OFFICE.position.longitude),
      locationRange: 500,
      allowRemoteClock: 1,
    },
  });

  const thisYear = Number(today.slice(0, 4));
  for (const year of [thisYear, thisYear + 1]) {
    for (const [day, name] of Object.entries(HOLIDAYS)) {
      const specialDate = `${year}-${day}`;
      books.specialDates.put({
        id: nextId(),
        tenantId,
        specialDate,
        name,
        dateType: 1,
        needClock: 0,
      });
    }
  }

  for (const [place, { id: userId }] of seed.people.slice(0, MEMBERS).entries()) {
    const worker = { tenantId, userId };
    // The day before the group's first, which they have from its morning on.
    const joinedAt = context.now() - (past + 1) * DAY;
    books.memberships.put({ ...worker, id: keyOf(worker), groupId, joinedAt });
    const { dayOn } = timeClockOf(books, worker, context.now());
    for (let ago = past; ago > 0; ago -= 1) {
      const hours = dayOn(addDays(today, -ago)).shift?.hours;
      // Now and then somebody is late, leaves early or stays away.
      const luck = (ago * 7 + place * 3) % 23;
      if (!hours || luck === 10) continue;
      clock(worker, ClockTypeEnum.CHECK_IN, hours.start + (luck % 9 === 5 ? 18 : -luck) * MINUTE);
      clock(worker, ClockTypeEnum.CHECK_OUT, hours.end + (luck * 4 - 5) * MINUTE);
    }
  }

  function clock(worker: Worker, clockType: number, at: number): void {
    const info = { lat: OFFICE.position.latitude, lng: OFFICE.position.longitude };
    const made = timeClockOf(books, worker, at).attempt(clockType, info);
    books.addClock(worker, { ...made, id: nextId() });
  }
}
