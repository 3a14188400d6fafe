import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '../../core/query/queryClient';
import { scheduleApi } from '../scheduleApi';
import { anEvent } from '../testEvent';
import { formOfEvent } from './scheduleForm';
import { useSave } from './useSave';

test('a change of one occurrence leaves out nobody who has joined meanwhile', async () => {
  const event = { ...anEvent({ rule: 'FREQ=WEEKLY' }), version: 1 };
  jest.spyOn(scheduleApi, 'get').mockResolvedValue({ ...event, version: 2 });
  const send = jest.spyOn(scheduleApi, 'updateInstance').mockResolvedValue(null);
  const instanceDate = event.startsAt.slice(0, 10);
  const { result } = await renderHook(() => useSave({ eventId: event.id, instanceDate }), {
    wrapper: ({ children }: { children: ReactNode }) => (
      <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
    ),
  });
  const saving = result.current.update(formOfEvent(event, instanceDate), event, 'thisOnly');
  await expect(saving).rejects.toThrow('日程已被修改');
  expect(send).not.toHaveBeenCalled();
});
