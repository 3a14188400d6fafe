import { answers } from './answers';

test('changes that never cease keep no answer back', async () => {
  const { outdate, take } = answers();
  const ask = async () => {
    outdate();
    return 'list';
  };
  expect(await take(ask, list => list)).toBe('list');
});
