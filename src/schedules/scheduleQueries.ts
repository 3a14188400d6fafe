/** Schedules in the query cache. Each range of time is an entry of its own. */
import { skipToken, useMutation, useQuery } from '@tanstack/react-query';
import { RefusedError } from '../core/errors';
import { followNotifications } from '../core/query/followNotifications';
import { ALWAYS_STALE, queryClient } from '../core/query/queryClient';
import { useChange } from '../core/query/useChange';
import type { SchedulePayload, ScheduleResponse } from './schedule';
import { type ScheduleUpdate, type SeriesUpdate, scheduleApi } from './scheduleApi';

export const scheduleKeys = {
  all: ['schedules'] as const,
  lists: () => [...scheduleKeys.all, 'list'] as const,
  list: (startAt: string, endAt: string) => [...scheduleKeys.lists(), { startAt, endAt }] as const,
  details: () => [...scheduleKeys.all, 'detail'] as const,
  detail: (id: string) => [...scheduleKeys.details(), id] as const,
};

followNotifications('schedule', scheduleKeys.all);

export const useScheduleList = (startAt: string, endAt: string, enabled = true) =>
  useQuery({
    queryKey: scheduleKeys.list(startAt, endAt),
    queryFn: () => scheduleApi.list(startAt, endAt),
    ...ALWAYS_STALE,
    enabled,
  });

export const useScheduleDetail = (id: string | null) =>
  useQuery({
    queryKey: scheduleKeys.detail(id ?? ''),
    queryFn: id === null ? skipToken : () => scheduleApi.get(id),
    ...ALWAYS_STALE,
  });

export const useCreateSchedule = () => useChange(scheduleApi.create, () => [scheduleKeys.lists()]);

export const useUpdateSchedule = () =>
  useEventChange<{ data: ScheduleUpdate }>(({ id, data }) => scheduleApi.update(id, data));

export const useUpdateInstance = () =>
  useEventChange<{ instanceDate: string; data: SchedulePayload }>(({ id, instanceDate, data }) =>
    scheduleApi.updateInstance(id, instanceDate, data),
  );

export const useUpdateSeries = () =>
  useEventChange<{ data: SeriesUpdate }>(({ id, data }) => scheduleApi.updateSeries(id, data));

export const useDeleteInstance = () =>
  useEventChange<{ instanceDate: string }>(({ id, instanceDate }) =>
    scheduleApi.deleteInstance(id, instanceDate),
  );

export const useDeleteSeries = () =>
  useEventChange<{ instanceDate: string }>(({ id, instanceDate }) =>
    scheduleApi.deleteSeries(id, instanceDate),
  );

export const useCancelSchedule = () =>
  useEventChange<{ version: number }>(({ id, version }) => scheduleApi.cancel(id, version));

export const useSetReminder = () =>
  useEventChange<{ minutesBefore: number; version: number }>(({ id, minutesBefore, version }) =>
    scheduleApi.setReminder(id, minutesBefore, version),
  );

/** The reply is the event as it now stands. Lists show no answers. */
export const useRespondSchedule = () =>
  useMutation({
    mutationFn: ({ id, responseStatus }: { id: string; responseStatus: ScheduleResponse }) =>
      scheduleApi.respond(id, responseStatus),
    async onSuccess(event, { id }) {
      const queryKey = scheduleKeys.detail(id);
      await queryClient.cancelQueries({ queryKey });
      queryClient.setQueryData(queryKey, (shown: unknown) => (shown ? event : undefined));
    },
    onError(error, { id }) {
      // It may have been cancelled meanwhile.
      if (!(error instanceof RefusedError)) return;
      void queryClient.invalidateQueries({ queryKey: scheduleKeys.detail(id) });
    },
  });

const useEventChange = <Variables>(
  change: (variables: Variables & { id: string }) => Promise<unknown>,
) => useChange(change, ({ id }) => [scheduleKeys.detail(id), scheduleKeys.lists()]);
