import { getSharedPayloads } from 'expo-sharing';
import { files } from '../storage/files';
import { onShared } from './sharedContent';
import type { Share } from './sharedContent.types';

jest.mock('expo-sharing', () => ({
  getSharedPayloads: jest.fn(),
  getResolvedSharedPayloadsAsync: () => Promise.reject(new Error('the link did not answer')),
  clearSharedPayloads() {},
}));

test('on an iPhone a picture arrives whatever becomes of the link beside it', async () => {
  await files.writeText(`${files.cacheDirectory}/a b.jpg`, 'picture');
  jest.mocked(getSharedPayloads).mockReturnValue([
    { shareType: 'url', value: 'https://a.cn/', mimeType: 'text/html' },
    { shareType: 'image', value: `${files.cacheDirectory}/a%20b.jpg`, mimeType: 'image/jpeg' },
  ]);
  const { things } = await new Promise<Share>(resolve => onShared(async share => resolve(share)));
  const [link, picture] = things;
  expect(link).toEqual({ text: 'https://a.cn/' });
  if (!picture || 'text' in picture) throw new Error('no picture');
  expect(picture.name).toMatch(/\/a b\.jpg$/);
  const copy = `${files.cacheDirectory}/copy.jpg`;
  await picture.saveAs(copy);
  expect(await files.readText(copy)).toBe('picture');
});
