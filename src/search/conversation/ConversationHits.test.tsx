import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { navigateToChat, openRoute } from '../../core/navigation/navigation';
import { queryClient } from '../../core/query/queryClient';
import type { MessageHit } from '../hits';
import { ConversationHits } from './ConversationHits';

const mockHit: MessageHit = {
  kind: 'message',
  id: 'found',
  type: 'video',
  conversation: { sessionId: '55', name: '项目组', isGroup: true },
  senderName: '李娜',
  sentAt: Date.parse('2026-03-04'),
  time: '03-04 09:05',
  text: '[视频]',
  file: { url: 'https://a.cn/a.mp4', name: 'a.mp4', size: 1 },
};
jest.mock('./findInConversation', () => ({
  findInConversation: async () => ({ data: [mockHit], hasMore: false }),
}));
jest.mock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);
jest.mock('@react-navigation/native', () => ({ useFocusEffect: jest.fn() }));
jest.mock('../../core/navigation/navigation');
jest.mock('../../im/people/friendSync');
jest.mock('../../platform/video/videoView', () => ({ VideoView: () => null }));

const press = async (name: string) => userEvent.press(await screen.findByRole('button', { name }));

test('a video that was found leads back to its chat, and is forwarded as old as it is', async () => {
  const scope = { sessionId: '55', sessionName: '项目组', isGroup: true };
  await render(
    <QueryClientProvider client={queryClient}>
      <ConversationHits scope={scope} by="media" text="" />
    </QueryClientProvider>,
  );
  await press('[视频] 03-04 09:05');
  await press('转发');
  await press('定位到聊天位置');
  await waitFor(() =>
    expect(navigateToChat).toHaveBeenCalledWith({
      ...mockHit.conversation,
      scrollToMessageId: 'found',
    }),
  );

  await press('[视频] 03-04 09:05');
  await press('转发');
  await press('转发给朋友');
  const passedOn = { messageId: 'found', timestamp: mockHit.sentAt };
  await waitFor(() =>
    expect(openRoute).toHaveBeenCalledWith('ForwardMessage', expect.objectContaining(passedOn)),
  );
});
