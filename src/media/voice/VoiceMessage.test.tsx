import { act, render, screen, userEvent } from '@testing-library/react-native';
import { endRecording } from '../../platform/audio/oneRecording';
import { VoiceMessage } from './VoiceMessage';

const mockHeard = new Set<string>();
jest.mock('../../platform/audio/playback', () => ({
  playRecording(source: string) {
    mockHeard.add(source);
    return () => mockHeard.delete(source);
  },
}));
jest.mock('../../storage/fileCache/useFileCache', () => ({ useFileCache: () => ({}) }));

test('one recording is heard at a time, and none beside live sound', async () => {
  const user = userEvent.setup();
  await render(
    <>
      <VoiceMessage duration={1000} uri="first" isMe={false} />
      <VoiceMessage duration={1000} uri="second" isMe={false} />
    </>,
  );
  for (const [at, uri] of ['first', 'second', 'first'].entries()) {
    await user.press(screen.getAllByRole('button')[at % 2] ?? screen.root);
    expect([...mockHeard]).toEqual([uri]);
    expect(screen.getAllByRole('button', { name: /^停止播放/ })).toHaveLength(1);
  }
  await act(() => endRecording());
  expect([...mockHeard]).toEqual([]);
  expect(screen.queryByRole('button', { name: /^停止播放/ })).toBeNull();
});
