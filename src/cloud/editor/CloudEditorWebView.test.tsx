import { act, render, waitFor } from '@testing-library/react-native';
import type { HtmlViewProps } from '../../platform/pages/htmlView.types';
import { CloudEditorWebView } from './CloudEditorWebView';

jest.mock('../../core/log');
let mockSay: HtmlViewProps['onMessage'];
jest.mock('../../platform/pages/htmlView', () => ({
  HtmlView({ onMessage }: HtmlViewProps) {
    mockSay = onMessage;
    return null;
  },
}));
jest.mock('editor-page', () => ({ default: '<p>' }), { virtual: true });

test('keys that were pressed just before it is taken away are told', async () => {
  const onChange = jest.fn();
  const before = { type: 'doc', content: [] } as const;
  const { unmount } = await render(
    <CloudEditorWebView editable contentJson={before} onChange={onChange} onError={() => {}} />,
  );
  await waitFor(() => expect(mockSay).toBeDefined());
  const say = (type: string, payload?: object) => mockSay?.(JSON.stringify({ type, payload }));
  await act(() => {
    say('editor-ready');
    say('content-shown');
    say('content-update', { from: 0, blocks: ['last'] });
  });
  await unmount();
  expect(onChange).toHaveBeenCalledWith({ type: 'doc', content: ['last'] });
});
