import type { DisplayMessage } from './displayMessage';

let count = 0;

/** For tests: somebody else's text of just now, as far as nothing else is said. */
export const aMessage = (over: Partial<DisplayMessage> = {}): DisplayMessage => ({
  id: `message-${++count}`,
  content: '你好',
  senderId: 'ann',
  isMe: false,
  timestamp: Date.now(),
  status: 'sent',
  type: 'text',
  ...over,
});
