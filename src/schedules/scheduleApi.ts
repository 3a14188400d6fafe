/** The schedule service of the main server. An `instanceDate` is a day of the event's own zone. */
import { http } from '../auth/http/http';
import { RefusedError } from '../core/errors';
import { path } from '../core/path';
import { asList } from '../core/read';
import {
  readEvent,
  type ScheduleEvent,
  type SchedulePayload,
  type ScheduleResponse,
} from './schedule';

export type ScheduleUpdate = SchedulePayload & { version: number };
export type SeriesUpdate = ScheduleUpdate & { instanceDate: string };

export const scheduleApi = {
  /** The range's single events, each series once, and the exceptions of series. */
  async list(startAt: string, endAt: string): Promise<ScheduleEvent[]> {
    const events = asList(await http.get('/schedules', { params: { startAt, endAt } }));
    return events.flatMap(event => readEvent(event) ?? []);
  },
  get: async (id: string) => eventIn(await http.get(path`/schedules/${id}`)),
  create: async (payload: SchedulePayload) => eventIn(await http.post('/schedules', payload)),

  update: async (id: string, data: ScheduleUpdate) => http.patch(path`/schedules/${id}`, data),
  updateInstance: async (id: string, instanceDate: string, data: SchedulePayload) =>
    http.patch(path`/schedules/${id}/instances/${instanceDate}`, data),
  updateSeries: async (id: string, data: SeriesUpdate) =>
    http.patch(path`/schedules/${id}/series`, data),

  cancel: async (id: string, version: number) =>
    http.post(path`/schedules/${id}/cancel`, { version }),
  deleteInstance: async (id: string, instanceDate: string) =>
    http.delete(path`/schedules/${id}/instances/${instanceDate}`),
  deleteSeries: async (id: string, instanceDate: string) =>
    http.delete(path`/schedules/${id}/series`, { params: { date: instanceDate } }),

  respond: async (id: string, responseStatus: ScheduleResponse) =>
    eventIn(await http.put(path`/schedules/${id}/response`, { responseStatus })),
  setReminder: async (id: string, minutesBefore: number, version: number) =>
    http.put(path`/schedules/${id}/reminder`, { minutesBefore, version }),
};

function eventIn(reply: unknown): ScheduleEvent {
  const event = readEvent(reply);
  if (!event) throw new RefusedError('日程不存在或不可见');
  return event;
}
