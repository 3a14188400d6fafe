import { coalesced } from './coalesced';

test('calls during a run share one more run, which sees what they were called for', async () => {
  let data = 'old';
  const seen: string[] = [];
  const read = coalesced(async () => {
    const found = data;
    await Promise.resolve();
    seen.push(found);
    if (found === 'bad') throw new Error('unreadable');
  });
  const first = read();
  await Promise.resolve();
  data = 'bad';
  const later = [read(), read()];
  await first;
  expect(seen).toEqual(['old']);
  await expect(Promise.all(later)).rejects.toThrow('unreadable');
  data = 'new';
  await read();
  expect(seen).toEqual(['old', 'bad', 'new']);
});
