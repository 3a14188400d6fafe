import { useAuthStore } from '../../auth/authStore';
import type { PickedPhoto } from '../../media/pick/pick';
import { sendMediaMessage } from '../../media/upload/sendMedia';
import type { Room } from '../roomContext';
import { sendPicked, sendPickedBefore } from './sendPicked';

const photo: PickedPhoto = { kind: 'image', uri: '/photo', fileName: 'a.jpg', width: 4, height: 3 };
let mockLeft: PickedPhoto[] = [];
jest.mock('../../media/pick/pick', () => ({ pickedBefore: async () => mockLeft.splice(0) }));
jest.mock('../../media/upload/sendMedia', () => ({ sendMediaMessage: jest.fn(async () => {}) }));

const peer = { id: '2', isGroup: false };
const room = { peer, sendMedia: jest.fn(async () => {}) } as unknown as Room;

test.each([
  [
    'is sent where it was taken for',
    '1',
    [[peer, expect.objectContaining({ localFile: '/photo' })]],
  ],
  ['is not sent by the next user', '3', []],
])('a photo behind whose camera the app has ended %s', async (_, userId, sent) => {
  jest.mocked(sendMediaMessage).mockClear();
  useAuthStore.setState({ user: { id: '1' } });
  await sendPicked(Promise.resolve(photo), room);
  await sendPickedBefore();
  expect(sendMediaMessage).not.toHaveBeenCalled();

  void sendPicked(new Promise(() => {}), room);
  await new Promise(setImmediate);
  mockLeft = [photo];
  useAuthStore.setState({ user: { id: userId } });
  await sendPickedBefore();
  await sendPickedBefore();
  expect(jest.mocked(sendMediaMessage).mock.calls).toEqual(sent);
});
