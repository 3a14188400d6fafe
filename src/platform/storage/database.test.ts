import { deleteDatabase, openDatabase } from './database';

afterEach(() => deleteDatabase('queue.db'));

test('a statement from outside never joins a running transaction, and is not rolled back with it', async () => {
  const database = await openDatabase('queue.db');
  await database.run('CREATE TABLE note (text TEXT)');

  const failing = database.transaction(async tx => {
    await tx.run('INSERT INTO note VALUES (?)', ['inside']);
    throw new Error('changed my mind');
  });
  const outside = database.run('INSERT INTO note VALUES (?)', ['outside']);

  await expect(failing).rejects.toThrow('changed my mind');
  await outside;
  expect(await database.all('SELECT text FROM note')).toEqual([{ text: 'outside' }]);
  await database.close();
});
