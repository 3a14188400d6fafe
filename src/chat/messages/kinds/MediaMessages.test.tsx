import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import type { ComponentType } from 'react';
import { parseFileContent } from '../../../core/messages/content';
import { openRoute } from '../../../core/navigation/navigation';
import { CHAT_FILE_EXPIRY_MS } from '../../../media/expiry';
import { VideoPlayerModal } from '../../../media/preview/VideoPlayerModal';
import { openFoundFile } from '../../../media/views/openFile';
import { showAlert } from '../../../platform/dialogs/alert';
import { handOver } from '../../../platform/sharing/handOver';
import { files } from '../../../platform/storage/files';
import { VideoView } from '../../../platform/video/videoView';
import { FileCacheType, sqliteService } from '../../../storage';
import { cleanUp } from '../../../storage/fileCache/cleanUp';
import { fileCacheManager } from '../../../storage/fileCache/fileCacheManager';
import type { DisplayMessage } from '../../displayMessage';
import { aMessage } from '../../testMessage';
import type { MessageViewProps } from '../messageView';
import { FileBubble, PictureBubble, VideoBubble } from './MediaMessages';

jest.mock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);
jest.mock('../../../core/log');
jest.mock('../../../core/navigation/navigation');
jest.mock('../../../im/people/friendSync');
jest.mock('../../../platform/sharing/handOver', () => ({ handOver: { open: jest.fn() } }));
jest.mock('../../../platform/video/videoView', () => ({ VideoView: jest.fn(() => null) }));
jest.mock('../../../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));

afterEach(() => jest.clearAllMocks());
afterAll(() => sqliteService.deleteDatabase());

const show = (Bubble: ComponentType<MessageViewProps>, message: Partial<DisplayMessage>) =>
  render(<Bubble message={aMessage({ timestamp: Date.now(), ...message })} openMenu={() => {}} />);

const press = async (name: string | RegExp) =>
  userEvent.press(await screen.findByRole('button', { name }));

test('a video whose copy went away is fetched again, and forwarded by its remote address', async () => {
  const content = 'https://a.cn/a.mp4';
  await files.remove(await fileCacheManager.downloadFile(content, FileCacheType.VIDEO));
  await show(VideoBubble, { type: 'video', content, extra: { duration: 125.7 } });
  expect(await screen.findByText('02:05')).toBeVisible();

  await press(/播放视频/);
  await waitFor(async () => {
    expect(await fileCacheManager.getLocalPath(content, FileCacheType.VIDEO, false)).not.toBeNull();
  });
  expect(screen.queryByRole('button', { name: '转发' })).toBeNull();
  await press(/播放视频/);
  await press('转发');
  await press('转发给朋友');
  await waitFor(() =>
    expect(openRoute).toHaveBeenCalledWith(
      'ForwardMessage',
      expect.objectContaining({ messageContent: content }),
    ),
  );
});

test('a video that is opened by its address plays from its copy', async () => {
  const uri = 'https://a.cn/found.mp4';
  const copy = await fileCacheManager.downloadFile(uri, FileCacheType.VIDEO);
  await render(<VideoPlayerModal visible uri={uri} onClose={() => {}} />);
  const played = () => jest.mocked(VideoView).mock.calls.map(([props]) => props.uri);
  await waitFor(() => expect(played()).toContainEqual(expect.stringContaining(copy)));
  expect(played()).not.toContain(uri);
});

test('a picture shows its own copy where its thumbnail can not be had', async () => {
  const content = 'https://a.cn/a.png';
  const copy = await fileCacheManager.downloadFile(content, FileCacheType.IMAGE);
  jest.spyOn(files, 'download').mockRejectedValue(new Error('unreachable'));
  await show(PictureBubble, {
    type: 'image',
    content,
    extra: { thumbnailUrl: `${content}?small` },
  });
  const shown = () => screen.container.queryAll(({ props }) => props.source?.uri);
  await waitFor(() => expect(shown()[0]?.props.source.uri).toContain(copy));
  jest.mocked(files.download).mockRestore();
});

test('a picture that is not uploaded yet is not forwarded', async () => {
  await show(PictureBubble, {
    type: 'image',
    content: 'file:///a.jpg',
    isMe: true,
    status: 'failed',
  });
  await press('查看图片');
  await press('转发');
  await press('转发给朋友');
  await waitFor(() => expect(showAlert).toHaveBeenCalledWith('提示', '文件尚未上传完成'));
  expect(openRoute).not.toHaveBeenCalled();
});

test('an expired file opens from its copy, and says so when there is none', async () => {
  const content = 'https://a.cn/a.xlsx';
  const path = await fileCacheManager.downloadFile(content, FileCacheType.FILE);
  const timestamp = Date.now() - CHAT_FILE_EXPIRY_MS - 1;
  await show(FileBubble, { type: 'file', content, timestamp });
  await press(/打开文件/);
  const mimeType = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
  expect(handOver.open).toHaveBeenCalledWith(
    `file://${path}`,
    expect.objectContaining({ mimeType }),
  );
  await openFoundFile(parseFileContent(content), timestamp);
  expect(handOver.open).toHaveBeenCalledTimes(2);

  await files.remove(path);
  await press(/打开文件/);
  expect(await screen.findByText('已过期')).toBeVisible();
  expect(showAlert).toHaveBeenCalledWith('文件已过期', '该文件已过期，无法预览');
});

test('a picture that came as a file is no web page, and outlives a month without a look at it', async () => {
  const content = 'https://a.cn/scan.png';
  const download = jest
    .spyOn(files, 'download')
    .mockImplementationOnce((_, path) => files.writeText(path, '<html>Sign in to the Wi-Fi'));
  await show(FileBubble, { type: 'file', content, extra: { mimeType: 'image/png' } });
  expect(await screen.findByText('下载失败')).toBeVisible();
  download.mockRestore();
  await press(/打开文件/);
  await screen.findByRole('button', { name: /打开图片/ });
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + CHAT_FILE_EXPIRY_MS + 1);
  await cleanUp(() => {});
  clock.mockRestore();
  expect(await fileCacheManager.getLocalPath(content, FileCacheType.FILE, false)).not.toBeNull();
});

test('nobody else can name a file of this device', async () => {
  await show(FileBubble, {
    type: 'file',
    content: `${files.documentDirectory}/database`,
    isMe: false,
  });
  await press(/打开文件/);
  expect(handOver.open).not.toHaveBeenCalled();
  expect(showAlert).toHaveBeenCalledWith('下载失败', expect.any(String));
});
