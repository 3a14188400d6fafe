import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '../core/query/queryClient';
import { dateOf } from './recurrence/move';
import { scheduleApi } from './scheduleApi';
import { anEvent } from './testEvent';
import { useAhead } from './useAhead';

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

afterEach(() => queryClient.clear());

test.each([
  ['cancelled', { status: 'cancelled' }, '2025-03-17'],
  ['moved to the next day', { startsAt: '2025-03-11T09:00+08:00' }, '2025-03-11'],
  ['moved beyond the next one', { startsAt: '2025-03-18T09:00+08:00' }, '2025-03-17'],
])('a series whose coming meeting is %s shows when people meet next', async (_, change, date) => {
  jest.spyOn(Date, 'now').mockReturnValue(Date.parse('2025-03-10T08:00+08:00'));
  const weekly = anEvent({ rule: 'FREQ=WEEKLY' });
  const exception = { id: 'one', parentEventId: weekly.id, exceptionDate: '2025-03-10' };
  jest.spyOn(scheduleApi, 'list').mockResolvedValue([weekly, anEvent({ ...exception, ...change })]);
  const { result } = await renderHook(() => useAhead(true), { wrapper });
  await waitFor(() => expect(dateOf(result.current.comingOf(weekly))).toBe(date));
});

test('a screen that is left open moves on to the next meeting: overnight, and with the end of one', async () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.parse('2025-03-10T08:00+08:00'));
  const daily = anEvent({ rule: 'FREQ=DAILY' });
  jest.spyOn(scheduleApi, 'list').mockResolvedValue([daily]);
  const { result, rerender } = await renderHook(() => useAhead(true), { wrapper });
  expect(dateOf(result.current.comingOf(daily))).toBe('2025-03-10');
  clock.mockReturnValue(Date.parse('2025-03-11T08:00+08:00'));
  await rerender(undefined);
  expect(dateOf(result.current.comingOf(daily))).toBe('2025-03-11');
  clock.mockReturnValue(Date.parse('2025-03-11T10:01+08:00'));
  void result.current.query.refetch();
  await waitFor(() => expect(dateOf(result.current.comingOf(daily))).toBe('2025-03-12'));
});
