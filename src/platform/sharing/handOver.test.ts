import { File } from 'expo-file-system';
import { Asset, requestPermissionsAsync } from 'expo-media-library';
import { shareAsync } from 'expo-sharing';
import { files } from '../storage/files';
import { handOver } from './handOver';

jest.mock('expo-media-library', () => ({
  requestPermissionsAsync: jest.fn(),
  Asset: { create: jest.fn() },
}));
jest.mock('expo-sharing', () => ({ shareAsync: jest.fn() }));

test("a picture goes into an iPhone's library once the person was asked", async () => {
  const allow = jest.mocked(requestPermissionsAsync);
  const create = jest.mocked(Asset.create).mockImplementation(async () => {
    if (allow.mock.calls.length === 0) throw new Error('Missing permissions');
    return {} as Asset;
  });
  const path = `${files.cacheDirectory}/picture`;
  await files.writeText(path, 'picture');
  await handOver.saveToLibrary(path, { name: 'picture.jpg' });
  expect(create).toHaveBeenCalledWith(expect.stringMatching(/\/picture\.jpg$/));
});

test("what an iPhone's own viewer doesn't know is offered to other apps", async () => {
  const preview = jest.fn();
  Object.assign(File.prototype, { preview, canPreview: async () => false });
  await handOver.open('/documents/drawing.dwg', {});
  expect(shareAsync).toHaveBeenCalledWith('file:///documents/drawing.dwg');
  expect(preview).not.toHaveBeenCalled();
});
