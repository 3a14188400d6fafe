import { openDatabase } from './database';

test('a number that could not be read back is not stored, and spoils no list', () => {
  const database = openDatabase();
  database.exec('CREATE TABLE amounts (amount INTEGER)');
  const add = database.prepare('INSERT INTO amounts VALUES (?)');
  add.run(Number.MAX_SAFE_INTEGER);
  expect(() => add.run(2 ** 53)).toThrow('too large');
  expect(database.prepare('SELECT amount FROM amounts').all()).toEqual([
    { amount: Number.MAX_SAFE_INTEGER },
  ]);
});
