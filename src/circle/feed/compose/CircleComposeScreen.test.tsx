import { act, render, screen, userEvent } from '@testing-library/react-native';
import { type PickedMedia, pickMedia } from '../../../media/pick/pick';
import { CircleComposeScreen } from './CircleComposeScreen';
import { publish } from './publish';

jest.mock('@react-navigation/native', () => ({ useNavigation: () => ({ goBack() {} }) }));
jest.mock('../../../media/pick/pick');
jest.mock('./publish', () => ({ ...jest.requireActual('./publish'), publish: jest.fn() }));

test('a post doesn’t go without the pictures that were just chosen', async () => {
  const album = Promise.withResolvers<PickedMedia[]>();
  jest.mocked(pickMedia).mockReturnValue(album.promise);
  await render(<CircleComposeScreen />);
  const user = userEvent.setup();
  await user.type(screen.getByLabelText('动态内容'), '日出');
  await user.press(screen.getByRole('button', { name: '选择图片或视频' }));
  await user.press(screen.getByRole('button', { name: '发布' }));
  expect(publish).not.toHaveBeenCalled();

  const photo = { kind: 'image', uri: '/sunrise.jpg', fileName: 'sunrise.jpg' } as PickedMedia;
  await act(async () => album.resolve([photo]));
  await user.press(screen.getByRole('button', { name: '发布' }));
  expect(publish).toHaveBeenCalledWith('日出', [photo], expect.anything());
});
