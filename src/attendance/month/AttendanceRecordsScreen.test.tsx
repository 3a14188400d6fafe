import { NavigationContainer } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen } from '@testing-library/react-native';
import { queryClient } from '../../core/query/queryClient';
import { attendanceApi } from '../attendanceApi';
import { AttendanceRecordsScreen } from './AttendanceRecordsScreen';

test("records that are left open over a month's end move on to the new month", async () => {
  for (const ask of ['getMonthlyCalendar', 'getStatistics', 'getDailyRecords'] as const) {
    jest.spyOn(attendanceApi, ask).mockResolvedValue([]);
  }
  const records = () => (
    <NavigationContainer>
      <QueryClientProvider client={queryClient}>
        <AttendanceRecordsScreen />
      </QueryClientProvider>
    </NavigationContainer>
  );
  const clock = jest.spyOn(Date, 'now').mockReturnValue(new Date('2028-12-31T12:00').getTime());
  const { rerender } = await render(records());
  clock.mockReturnValue(new Date('2029-01-01T12:00').getTime());
  await rerender(records());
  expect(screen.getByText('2029年 一月')).toBeOnTheScreen();
  expect(screen.getByText('2029-01-01 打卡明细')).toBeOnTheScreen();
  queryClient.clear();
});
