import { render, screen, userEvent } from '@testing-library/react-native';
import { SearchBar } from '../controls/SearchBar';
import { ContactItem } from './ContactItem';

test('a group shows its size, or its last message with time and unread count when asked', async () => {
  const contact = {
    name: '项目组',
    isGroup: true,
    groupMemberCount: 12,
    lastMessage: '收到',
    lastMessageTime: new Date(2020, 2, 7).getTime(),
    unreadCount: 150,
  };
  await render(<ContactItem contact={contact} />);
  expect(screen.getByLabelText('项目组')).toHaveTextContent(/项目组 群组12人$/);
  await screen.rerender(<ContactItem contact={contact} showLastMessage showUnreadBadge />);
  expect(screen.getByLabelText('项目组')).toHaveTextContent(/群组2020\/3\/7收到99\+$/);
});

test('a search bar without an owner keeps, submits and clears its own text', async () => {
  const user = userEvent.setup();
  const onSubmit = jest.fn();
  await render(<SearchBar onSubmit={onSubmit} />);
  await user.type(screen.getByLabelText('搜索'), '李娜', { submitEditing: true });
  expect(onSubmit).toHaveBeenCalledWith('李娜');
  await user.press(screen.getByRole('button', { name: '清除搜索内容' }));
  expect(screen.getByLabelText('搜索')).toHaveDisplayValue('');
});
