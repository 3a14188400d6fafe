import { Asset, requestPermissionsAsync } from 'expo-media-library';
import { files } from '../storage/files';
import { handOver } from './handOver';

jest.mock('expo-media-library', () => ({
  requestPermissionsAsync: jest.fn(),
  Asset: { create: jest.fn() },
}));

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
