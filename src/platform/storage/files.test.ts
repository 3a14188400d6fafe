import { useFiles, WHAT_FILES_DO } from '../../../test/files';
import { files } from './files';

test('files are written, read, moved and removed', async () => {
  expect(await useFiles(files)).toEqual(WHAT_FILES_DO);
});
