import AsyncStorage from '@react-native-async-storage/async-storage';
import { keyValueTable } from './keyValueTable';

test('on Android values are kept in a table, with what an older version stored elsewhere', async () => {
  await AsyncStorage.multiSet([
    ['too large', '…'],
    ['draft', 'old'],
    ['settings', '{}'],
  ]);
  jest.mocked(AsyncStorage.getItem).mockRejectedValueOnce(new Error('Row too big'));

  const written = Array.from({ length: 9 }, (_, at) => keyValueTable.setItem('draft', `${at}`));
  await Promise.all(written);
  await keyValueTable.setItem('other', 'x');
  await keyValueTable.removeItem('other');
  expect((await keyValueTable.getAllKeys()).sort()).toEqual(['draft', 'settings']);
  expect(await keyValueTable.getItem('draft')).toBe('8');
  expect(await keyValueTable.getItem('settings')).toBe('{}');
  expect(await AsyncStorage.getAllKeys()).toEqual(['too large']);

  await keyValueTable.clear();
  expect(await keyValueTable.getItem('draft')).toBeNull();
});
