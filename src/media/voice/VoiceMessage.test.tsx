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
      <VoiceMessage duration={2000} uri="second" isMe={false} />
    </>,
  );
  for (const [uri, name] of [
    ['first', /^播放语音.*1/],
    ['second', /^播放语音.*2/],
    ['first', /^播放语音.*1/],
  ] as const) {
    await user.press(screen.getByRole('button', { name }));
    expect([...mockHeard]).toEqual([uri]);
    expect(screen.getAllByRole('button', { name: /^停止播放/ })).toHaveLength(1);
  }
  await act(() => endRecording());
  expect([...mockHeard]).toEqual([]);
  expect(screen.queryByRole('button', { name: /^停止播放/ })).toBeNull();
});
