import { Line } from '../../media/upload/line';
import { voiceApi } from '../../media/voice/voiceApi';
import { showAlert } from '../../platform/dialogs/alert';
import { files } from '../../platform/storage/files';
import type { Room } from '../roomContext';
import { sendRecording } from './sendRecording';

jest.mock('../../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));
jest.mock('../../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));
jest.mock('../../media/voice/voiceApi');
jest.mock('../../core/log');

test('what was said can be written down once the network is back', async () => {
  const remove = jest.spyOn(files, 'remove').mockResolvedValue();
  jest.mocked(showAlert).mockImplementation((_title, _text, buttons) => {
    expect(remove).not.toHaveBeenCalled();
    buttons?.at(-1)?.onPress?.();
  });
  jest
    .mocked(voiceApi.stt)
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue({ text: '下午开会 ' });
  const send = jest.fn(async () => {});
  const room = { peer: { id: '2', isGroup: false }, send } as unknown as Room;
  await sendRecording({ path: '/a.m4a', duration: 60_000, action: 'text' }, room);
  expect(send).toHaveBeenCalledWith({ type: 'text', content: '下午开会' });
  expect(remove).toHaveBeenCalledWith('/a.m4a');
});

test('what is said in several recordings arrives in that order', async () => {
  const sendMedia = jest.fn<Promise<void>, [{ line?: Line }]>(async () => {});
  for (const path of ['/long.m4a', '/short.m4a']) {
    const room = { peer: { id: '2', isGroup: false }, sendMedia } as unknown as Room;
    await sendRecording({ path, duration: 2000, action: 'voice' }, room);
  }
  const [first, second] = sendMedia.mock.calls.map(([{ line }]) => line);
  expect(first).toBeInstanceOf(Line);
  expect(second).toBe(first);
});
