import { NavigationContainer } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent } from '@testing-library/react-native';
import { queryClient } from '../../core/query/queryClient';
import { scheduleApi } from '../scheduleApi';
import { anEvent } from '../testEvent';
import { ScheduleScreen } from './ScheduleScreen';

const calendar = () => (
  <NavigationContainer>
    <QueryClientProvider client={queryClient}>
      <ScheduleScreen />
    </QueryClientProvider>
  </NavigationContainer>
);

afterEach(() => queryClient.clear());

test('the selected day keeps its events when the calendar turns, and a month that fails says so', async () => {
  const now = Date.now();
  const meeting = anEvent({ startsAt: new Date(now).toISOString() });
  jest.spyOn(scheduleApi, 'list').mockImplementation(async (from, to) => {
    if (now < Date.parse(from) || now > Date.parse(to)) throw new Error('no network');
    return [meeting];
  });
  await render(calendar());
  await screen.findByRole('button', { name: '周会' });
  await userEvent.press(screen.getByRole('button', { name: '下个月' }));
  expect(await screen.findByText('日程加载失败')).toBeOnTheScreen();
  expect(screen.getByRole('button', { name: '周会' })).toBeOnTheScreen();
});

test('a calendar that is left open overnight shows the new day, in its month', async () => {
  jest.spyOn(scheduleApi, 'list').mockResolvedValue([]);
  const clock = jest.spyOn(Date, 'now').mockReturnValue(new Date('2028-12-31T23:59').getTime());
  const { rerender } = await render(calendar());
  expect(screen.getByText('2028/12/31')).toBeOnTheScreen();
  clock.mockReturnValue(new Date('2029-01-01T00:01').getTime());
  await rerender(calendar());
  expect(screen.getByText('2029/01/01')).toBeOnTheScreen();
  expect(screen.getByText('2029年1月')).toBeOnTheScreen();
});
