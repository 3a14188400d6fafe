import { render } from '@testing-library/react-native';
import { setActivity } from '../../../test/doubles/activity';
import { useAIAssistantStore } from '../store';
import { AIAssistantToastCard } from './AIAssistantToastCard';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));

test('an answer that comes while another app is in front waits for its reader', async () => {
  jest.useFakeTimers();
  const toast = { id: 1, kind: 'summarize', title: 'AI Assistant', description: '周五' } as const;
  useAIAssistantStore.setState({ toasts: [toast] });
  const isThereAfter = (time: number) => {
    jest.advanceTimersByTime(time);
    return useAIAssistantStore.getState().toasts.length === 1;
  };
  setActivity('background');
  await render(<AIAssistantToastCard toast={toast} />);
  expect(isThereAfter(60_000)).toBe(true);
  setActivity('active');
  expect(isThereAfter(3999)).toBe(true);
  expect(isThereAfter(1)).toBe(false);
});
