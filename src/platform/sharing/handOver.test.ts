import { File } from 'expo-file-system';
import { shareAsync } from 'expo-sharing';
import { handOver } from './handOver';

jest.mock('expo-sharing', () => ({ shareAsync: jest.fn() }));

test("what an iPhone's own viewer doesn't know is offered to other apps", async () => {
  const preview = jest.fn();
  Object.assign(File.prototype, { preview, canPreview: async () => false });
  await handOver.open('/documents/drawing.dwg', {});
  expect(shareAsync).toHaveBeenCalledWith('file:///documents/drawing.dwg');
  expect(preview).not.toHaveBeenCalled();
});
