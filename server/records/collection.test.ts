import { collection } from './collection';
import { openDatabase } from './database';

test('nobody keeps more than their share; what they have can still change a little', () => {
  const tasks = collection<{ id: string; owner: string; text: string; isDone?: true }>(
    openDatabase(),
    'tasks',
    { owner: 'owner' },
  );
  const text = '字'.repeat(160_000);
  const fill = () => {
    for (let id = 0; id < 100; id++) tasks.put({ id: String(id), owner: '甲', text });
  };
  expect(fill).toThrow('已达上限');
  const [first, ...others] = tasks.find();
  if (!first) throw new Error('nothing was kept');
  expect(others).toHaveLength(40);

  tasks.put({ ...first, isDone: true });
  expect(() => tasks.put({ ...first, text: `${text}${text}` })).toThrow('已达上限');
  tasks.put({ id: '乙', owner: '乙', text });
  tasks.remove(first.id);
  tasks.put(first);
});

test('a list in a record ends, however short what is added to it', () => {
  const tasks = collection<{ id: string; comments: object[] }>(openDatabase(), 'tasks');
  const comment = { id: '1000000000000000001', userId: '1', content: '好' };
  const comments = Array.from({ length: 8_900 }, () => comment);
  const add = () => {
    for (let added = 0; added < 100; added++) {
      comments.push(comment);
      tasks.put({ id: '1', comments });
    }
  };
  expect(add).toThrow('内容过多');
});

test('what is one owner’s is found among everybody’s, in order', () => {
  const days = collection<{ id: string; company: number }>(openDatabase(), 'days', {
    owner: 'company',
  });
  for (const [id, company] of Object.entries([7, 77, 7])) days.put({ id, company });
  days.put({ id: '0', company: 7 });
  expect(days.of(7).map(({ id }) => id)).toEqual(['0', '2']);
});
