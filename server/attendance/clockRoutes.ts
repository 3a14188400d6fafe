/** What members ask about their own attendance. */
import type { Context as Request } from 'hono';
import {
  type AttendanceSettings,
  ClockMethodRecord,
  ClockResultEnum,
  ClockTypeEnum,
  DEFAULT_SETTINGS,
  type DeviceClockInfo,
  getClockMethodLabel,
  getClockResultLabel,
  LONGEST_LEAD_TIME,
} from '../../src/attendance/records';
import { asNumber, asOneOf, asText, saysYes } from '../../src/core/read';
import { companiesOf } from '../accounts/companies';
import type { Account, Company, Context, SaasApi } from '../context';
import { bodyOf, Refusal, saasSuccess } from '../replies';
import { type Books, type Clock, keyOf, type Worker } from './books';
import { check, type Query, requireMonth } from './checks';
import { counts } from './judge';
import { calendarOf, statisticsOf } from './month';
import { wallText } from './shifts';
import { type TimeClock, timeClockOf } from './timeClock';

const { CHECK_IN, CHECK_OUT, REMOTE } = ClockTypeEnum;
const { NORMAL, LATE } = ClockResultEnum;

type Caller = Request<{ Variables: { account: Account; company: Company } }>;

export function addClockRoutes(api: SaasApi, context: Context, books: Books): void {
  const on = (
    method: 'GET' | 'POST' | 'PUT',
    path: string,
    answer: (own: TimeClock, query: Query, info: DeviceClockInfo) => unknown,
  ) =>
    api.on(method, `/api/attendance${path}`, async (request: Caller) => {
      const info = await infoOf(request);
      const worker = { tenantId: request.var.company.tenantId, userId: request.var.account.id };
      companiesOf(context).require(worker.userId, worker.tenantId);
      const own = timeClockOf(books, worker, context.now());
      return saasSuccess(answer(own, request.req.query(), info));
    });

  function record({ worker, timezone }: TimeClock, clock: Omit<Clock, 'id'>) {
    books.addClock(worker, { ...clock, id: context.nextId() });
    return {
      clockTime: wallText(clock.clockTime, timezone),
      clockMethodDesc: getClockMethodLabel(clock.clockMethod),
      clockResultDesc: getClockResultLabel(clock.clockResult),
    };
  }

  /** Their times by the group's clock of that day, wherever the phone is. */
  const recordsOf = (own: TimeClock, clocks: readonly Clock[]) =>
    clocks.map(({ timezone = own.timezone, ...clock }) => ({
      ...clock,
      clockTime: wallText(clock.clockTime, timezone),
    }));

  const settingsOf = (worker: Worker) => books.settings.get(keyOf(worker)) ?? DEFAULT_SETTINGS;
  const changeSettings = (worker: Worker, changes: Partial<AttendanceSettings>) =>
    void books.settings.put({ ...settingsOf(worker), ...changes, id: keyOf(worker) });

  on('GET', '/clock/today', own => recordsOf(own, own.today.clocks));
  on('GET', '/clock/config', own => own.config);

  on('POST', '/clock/validate', (own, query, info) => {
    const clockType = asOneOf(asNumber(query.clockType), [CHECK_IN, CHECK_OUT]);
    check(clockType, '打卡类型不正确');
    const { clockResult } = own.attempt(clockType, info);
    return { clockResult, clockResultDesc: getClockResultLabel(clockResult) };
  });

  on('POST', '/clock/check-in', (own, _, info) => record(own, own.attempt(CHECK_IN, info)));
  on('POST', '/clock/check-out', (own, _, info) => record(own, own.attempt(CHECK_OUT, info)));

  on('POST', '/clock/remote', (own, _, info) => {
    const clock = own.attempt(REMOTE, info);
    check(own.config.allowRemoteClock === 1, '考勤组不允许外勤打卡');
    check(clock.clockResult === ClockResultEnum.REMOTE, '外勤打卡需要位置');
    return record(own, clock);
  });

  // Nobody is asked first, so it never records a day off, another place or leaving early.
  on('POST', '/clock/quick', (own, _, info) => {
    check(settingsOf(own.worker).quickClockEnabled === 1, '未开启快捷打卡');
    const { shift, clocks } = own.today;
    const has = (type: number) => clocks.some(clock => counts(clock) && clock.clockType === type);
    const clock = own.attempt(has(CHECK_IN) ? CHECK_OUT : CHECK_IN, info);
    const isOver = shift?.hours !== undefined && clock.clockTime >= shift.hours.end;
    // Who chooses their hours is done by the time worked, if the group asks for any.
    const isByTimeWorked = !shift?.hours && Boolean(shift?.required);
    const isDue = has(CHECK_IN) ? isOver || isByTimeWorked : !isOver;
    const isSound = clock.clockResult === NORMAL || clock.clockResult === LATE;
    if (!shift?.isWorkDay || has(CHECK_OUT) || !isDue || !isSound) {
      throw new Refusal('400', '不在快捷打卡的时间或范围内');
    }
    return record(own, { ...clock, clockMethod: ClockMethodRecord.QUICK, isAuto: 2 });
  });

  on('GET', '/records/daily', (own, { date = '' }) =>
    recordsOf(own, books.clocksOn(own.worker, date)),
  );
  on('GET', '/records/monthly', (own, query) =>
    calendarOf(own.daysOf(requireMonth(query)), own.today.date),
  );
  on('GET', '/records/statistics', (own, query) =>
    statisticsOf(own.daysOf(requireMonth(query)), own.today.date),
  );

  // As instants: the phone may be in another zone than the group. Once work is over they are those
  // of the next shift, since the phone reminds of nothing else.
  on('GET', '/records/overview', own => {
    const hours = own.comingHours();
    return {
      timezone: own.timezone,
      todayStatus: hours ? { checkIn: new Date(hours.start), checkOut: new Date(hours.end) } : {},
    };
  });

  on('GET', '/settings', ({ worker }) => settingsOf(worker));
  on('PUT', '/settings/quick-clock', ({ worker }, { enabled }) =>
    changeSettings(worker, { quickClockEnabled: Number(saysYes(enabled)) }),
  );
  on('PUT', '/settings/remind', ({ worker }, { enabled, beforeMinutes = '' }) => {
    const minutes = Number(beforeMinutes);
    check(/^\d+$/.test(beforeMinutes) && minutes <= LONGEST_LEAD_TIME, '提前提醒应为 0-1440 分钟');
    changeSettings(worker, {
      remindEnabled: Number(saysYes(enabled)),
      remindBeforeMinutes: minutes,
    });
  });
}

async function infoOf(request: Request): Promise<DeviceClockInfo> {
  const body = await bodyOf(request);
  return {
    lat: asNumber(body.lat),
    lng: asNumber(body.lng),
    address: asText(body.address),
    wifiSsid: asText(body.wifiSsid),
    wifiMac: asText(body.wifiMac),
  };
}
