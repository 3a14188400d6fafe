import { NavigationContainer } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent } from '@testing-library/react-native';
import { queryClient } from '../../core/query/queryClient';
import { anEvent } from '../testEvent';
import { OrganizerActions } from './OrganizerActions';

const mockShowAlert = jest.fn();
jest.mock('../../platform/dialogs/alert', () => ({
  showAlert: (...alert: unknown[]) => mockShowAlert(...alert),
}));

test('who cancels a series that is open as a whole is told so', async () => {
  await render(
    <NavigationContainer>
      <QueryClientProvider client={queryClient}>
        <OrganizerActions event={anEvent({ rule: 'FREQ=WEEKLY' })} instanceDate={undefined} />
      </QueryClientProvider>
    </NavigationContainer>,
  );
  await userEvent.press(screen.getByRole('button', { name: '取消日程' }));
  expect(mockShowAlert.mock.lastCall?.[1]).toMatch('整个重复系列');
});
