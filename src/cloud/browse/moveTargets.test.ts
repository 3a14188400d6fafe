import { normalizeNode } from '../records';
import { moveTargets } from './moveTargets';

test('a folder is offered neither itself nor what lies in it', () => {
  const node = (id: string, parentId?: string, nodeType = 1) =>
    normalizeNode({ id, name: id, parentId, nodeType });
  const nodes = [
    node('b', 'a'),
    node('a'),
    node('moved', 'a'),
    node('c', 'moved'),
    node('d', 'a', 2),
  ];
  expect(moveTargets(nodes, 'moved')).toEqual([
    { id: 'a', name: 'a', path: [] },
    { id: 'b', name: 'b', path: ['a'] },
  ]);
});
