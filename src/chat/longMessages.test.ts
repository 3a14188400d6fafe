import { LONGEST_MESSAGE, LONGEST_TEXT } from '../core/textLimits';
import type { DisplayMessage } from './displayMessage';
import { messageOf, withQuote } from './room/input/draft';
import { summarizeMessageForTask } from './taskSource';

test('the longest message can be answered and made a task', () => {
  const content = '一行\n'.repeat(LONGEST_MESSAGE / 3);
  const message = { id: '1', type: 'text', content } as DisplayMessage;
  const answer = messageOf(withQuote({ text: '好', mentions: [] }, message, '李娜'));
  expect(JSON.stringify(answer).length).toBeLessThan(LONGEST_TEXT);
  expect(summarizeMessageForTask(message).length).toBeLessThan(LONGEST_TEXT);
});
