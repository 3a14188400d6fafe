import { jsonStorage } from '../../core/device/keyValue';
import { TypeuEnum } from '../connection/protocol';
import { readGroupEvent } from '../handlers/groups';
import { listIn } from './groupApi';
import { changeOf, type GroupEvent, type Groups, withChange } from './groupChanges';
import { findGroup, useGroupStore } from './groupStore';
import type { Group } from './groups';

const OWN = '1';
const aGroup = (over: Partial<Group> = {}): Group => ({
  id: '7',
  groupName: '群',
  owner: '2',
  memberCount: 2,
  ...over,
});

/** The open group 7 with its members, and the group 8, whose members were never asked for. */
const before: Groups = {
  groups: [aGroup({ announcement: '开会' }), aGroup({ id: '8' })],
  groupMembers: { 7: [{ userId: OWN }, { userId: '2', userNickname: '李娜' }] },
};
const after = (event: GroupEvent) => withChange(before, changeOf(event, OWN));

test.each<[TypeuEnum, object, GroupEvent | null]>([
  [
    TypeuEnum.MODIFY_GROUP,
    { group: { id: 7, groupName: 'new', announcement: '', forbidden: '1', owner: null } },
    {
      kind: 'modify',
      groupId: '7',
      patch: { groupName: 'new', announcement: '', forbidden: 1 },
    },
  ],
  [TypeuEnum.MODIFY_GROUP, { groupName: 'of no group' }, null],
  [
    TypeuEnum.REMOVE_SINGLE_GROUP_MEMBER,
    { groupId: 7, users: ['2-4', 3, null] },
    { kind: 'remove', groupId: '7', userIds: ['2', '3'] },
  ],
  [
    TypeuEnum.QUIT_GROUP,
    { groupId: '7', from: '2-4' },
    { kind: 'quit', groupId: '7', userId: '2' },
  ],
  [TypeuEnum.QUIT_GROUP, { groupId: '7' }, null],
  [
    TypeuEnum.CHANGE_OWNER,
    { groupId: '7', to: '3', userId: '2' },
    { kind: 'changeOwner', groupId: '7', newOwner: '3' },
  ],
  [
    TypeuEnum.INVITE_TO_GROUP,
    { groupId: '7', users: ['3'] },
    {
      kind: 'invite',
      groupId: '7',
      members: [{ userId: '3', groupId: '7', status: 1, administrator: 0 }],
    },
  ],
  [TypeuEnum.MUTE_USER, { groupId: '7', to: '3' }, null],
])('the push %i with %j', (typeu, data, event) => {
  expect(readGroupEvent(typeu, { ...data })).toEqual(event);
});

test.each<GroupEvent>([
  { kind: 'dissolve', groupId: '7' },
  { kind: 'quit', groupId: '7', userId: OWN },
  { kind: 'remove', groupId: '7', userIds: ['2', OWN] },
])('a group that the user is no longer in is gone: %j', event => {
  expect(after(event)).toEqual({ groups: [aGroup({ id: '8' })], groupMembers: {} });
});

test('a change touches only what it names', () => {
  expect(after({ kind: 'changeOwner', groupId: '7', newOwner: OWN }).groups[0]).toEqual(
    aGroup({ announcement: '开会', owner: OWN }),
  );
  const quit = after({ kind: 'quit', groupId: '7', userId: '2' });
  expect(quit.groups[0]?.memberCount).toBe(1);
  expect(quit.groupMembers).toEqual({ 7: [{ userId: OWN }] });
  const invite = { kind: 'invite', members: [{ userId: '2', administrator: 1 }] } as const;
  expect(after({ ...invite, groupId: '7' }).groupMembers['7']?.[1]).toEqual({
    userId: '2',
    userNickname: '李娜',
    administrator: 1,
  });
});

test('a removal counts once, though its command and its push both tell of it', () => {
  const removal = { kind: 'remove', groupId: '7', userIds: ['2'] } as const;
  expect(withChange(after(removal), removal).groups[0]?.memberCount).toBe(1);
});

test('one member does not pass for all of a group whose members are unknown', () => {
  const invite = { kind: 'invite', groupId: '8', members: [{ userId: '3' }] } as const;
  expect(after(invite).groupMembers['8']).toBeUndefined();
});

test.each([
  [[1], [1]],
  [{ records: [1] }, [1]],
  [{ data: { list: [] } }, []],
  [{ value: [], list: [1] }, []],
  [{ value: { list: [] }, data: [1] }, [1]],
  [null, []],
  [{ value: null, list: [1] }, [1]],
  [{ message: 'no list' }, undefined],
])('the list in %j', (answer, list) => {
  expect(listIn(answer)).toEqual(list);
});

test('a group that an older version has stored with a number for an id is found by its id', async () => {
  const groups = [{ ...aGroup(), id: 7 }];
  await jsonStorage.setItem('group-storage', { state: { groups }, version: 1 });
  await useGroupStore.persist.rehydrate();
  expect(findGroup('7')).toEqual(aGroup());
});
