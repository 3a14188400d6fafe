import { NavigationContainer } from '@react-navigation/native';
import { render, screen, userEvent } from '@testing-library/react-native';
import { useGroupStore } from '../../im/groups/groupStore';
import { useFriendStore } from '../../im/people/friendStore';
import { AttendeeField } from './fields';

test('customers and fellow members with whom one plans go by their name', async () => {
  const customer = { id: '1', userId: '9', name: '陈建国', status: 'normal', starMark: 0 } as const;
  useFriendStore.setState({ customers: [customer], needsRefresh: false });
  useGroupStore.setState({ groupMembers: { 5: [{ userId: '7', userNickname: '陈静' }] } });
  await render(
    <NavigationContainer>
      <AttendeeField ids={['9', '7']} invited={[]} conversationId="5" onChange={jest.fn()} />
    </NavigationContainer>,
  );
  await userEvent.press(screen.getByRole('button', { name: '选择参与人' }));
  for (const name of ['陈建国', '陈静']) {
    expect(screen.getByRole('checkbox', { name })).toBeChecked();
  }
});
