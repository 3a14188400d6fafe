import { NavigationContainer } from '@react-navigation/native';
import { render, screen, userEvent } from '@testing-library/react-native';
import { useFriendStore } from '../../im/people/friendStore';
import { AttendeeField } from './fields';

test('a customer with whom something is planned goes by their name', async () => {
  const customer = { id: '1', userId: '9', name: '陈建国', status: 'normal', starMark: 0 } as const;
  useFriendStore.setState({ customers: [customer], needsRefresh: false });
  await render(
    <NavigationContainer>
      <AttendeeField ids={['9']} invited={[]} onChange={jest.fn()} />
    </NavigationContainer>,
  );
  await userEvent.press(screen.getByRole('button', { name: '选择参与人' }));
  expect(screen.getByRole('checkbox', { name: '陈建国' })).toBeChecked();
});
