import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import AsyncStorage from '@react-native-async-storage/async-storage';
import { deleteDatabase, openDatabase } from './database';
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

test.each([
  ['as a whole', 0],
  ['behind its first page', 4096],
])('a file that is damaged %s is begun anew', async (_, intact) => {
  const name = 'key-value.db';
  await deleteDatabase(name);
  const database = await openDatabase(name);
  await database.run('CREATE TABLE item (key TEXT PRIMARY KEY, value TEXT NOT NULL)');
  await database.close();
  const path = join(process.env.SQLITE_TEST_FOLDER ?? '', name);
  writeFileSync(path, readFileSync(path).fill('x', intact));

  await jest.isolateModulesAsync(async () => {
    const { keyValueTable } = await import('./keyValueTable');
    await keyValueTable.setItem('consent', 'accepted');
    expect(await keyValueTable.getItem('consent')).toBe('accepted');
  });
});
