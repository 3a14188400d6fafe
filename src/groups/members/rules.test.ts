import { tapOn } from './rules';

test.each([
  ['remove', 'owner', 'admin', 'select'],
  ['remove', 'admin', 'member', 'select'],
  ['remove', 'admin', 'admin', { refusal: '仅群主可移除管理员' }],
  ['remove', 'admin', 'owner', { refusal: '不能移除群主' }],
  ['remove', 'member', 'member', { refusal: '仅群主/管理员可移除成员' }],
  ['setAdmin', 'admin', 'member', 'setAdmin'],
  ['setAdmin', 'owner', 'admin', { refusal: '该成员已是管理员' }],
  ['unsetAdmin', 'owner', 'admin', 'removeAdmin'],
  ['unsetAdmin', 'admin', 'admin', { refusal: '仅群主可撤销管理员' }],
] as const)('in mode %s, the %s taps the %s: %j', (mode, role, theirs, tap) =>
  expect(tapOn(theirs, { mode, role })).toEqual(tap),
);
