import { waitFor } from '@testing-library/react-native';
import { groupsOf } from '../../../server/groups/groups';
import { collection } from '../../../server/records/collection';
import { startPhone } from '../../../test/phone';
import { deferred } from '../../core/async/deferred';
import { groupDAO, sessionDAO } from '../../storage';
import { CommandType, TypeuEnum } from '../connection/protocol';
import { handleGroupPush } from '../handlers/groups';
import { groupApi } from './groupApi';
import { currentGroup, findGroup, groupUserMap, useGroupStore } from './groupStore';
import { loadGroupMembers, openGroup, refreshGroups } from './groupSync';
import { setGroupTag } from './groupTags';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/network/reachability', () => ({ reachability: { subscribe: () => {} } }));
jest.mock('../messages/notificationSounds', () => ({ playSound: jest.fn() }));

let commands: typeof import('./groupCommands');
let phone: Awaited<ReturnType<typeof startPhone>>;

beforeAll(async () => {
  for (const level of ['debug', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockImplementation();
  phone = await startPhone();
  commands = await import('./groupCommands');
  await refreshGroups();
});
afterAll(() => phone.stop());

function friendsGroup(settings: { isPublic: number }): string {
  const groups = groupsOf(phone.service.context);
  const id = groups.create('读书会', phone.friend);
  groups.change(id, settings);
  groups.addMember(id, phone.friend);
  return id;
}

test('a new group is told from an older one of the same name', async () => {
  const details = { groupName: '张伟、李娜', members: [phone.friend] };
  const ids = [
    (await commands.createGroup(details))?.id,
    (await commands.createGroup(details))?.id,
  ];
  expect(ids).toEqual([expect.any(String), expect.any(String)]);
  expect(ids[0]).not.toBe(ids[1]);
});

test('a change that comes right after the list is stored behind it', async () => {
  const group = await commands.createGroup({ groupName: '旧名', members: [phone.friend] });
  const id = group?.id ?? '';
  await groupDAO.deleteGroup(id);
  useGroupStore.getState().removeGroup(id);
  const stop = useGroupStore.subscribe(({ groups }, before) => {
    if (groups === before.groups) return;
    stop();
    const patch = { groupName: '新名' };
    useGroupStore.getState().applyGroupEvent({ kind: 'modify', groupId: id, patch });
  });
  await refreshGroups();
  await waitFor(async () => expect((await groupDAO.getGroupById(id))?.group_name).toBe('新名'));
});

test('a name that was changed while the list was on its way holds', async () => {
  const group = await commands.createGroup({ groupName: '旧名', members: [phone.friend] });
  const id = group?.id ?? '';
  const { getMyGroupList } = groupApi;
  jest.spyOn(groupApi, 'getMyGroupList').mockImplementationOnce(async () => {
    const older = await getMyGroupList();
    await commands.modifyGroup({ id, groupName: '新名' });
    return older;
  });
  await refreshGroups();
  expect(findGroup(id)?.groupName).toBe('新名');
});

test('whoever was removed is no longer counted where groups are searched', async () => {
  const group = await commands.createGroup({ groupName: '周会', members: [phone.friend] });
  const id = group?.id ?? '';
  await loadGroupMembers(id);
  // Where the name has changed, the conversation may hear of it first.
  await groupDAO.upsertGroup({ id, group_name: '旧名' });
  await commands.removeGroupMember(id, [phone.friend]);
  await waitFor(async () => expect((await groupDAO.getGroupById(id))?.member_count).toBe(1));
  expect((await sessionDAO.getSessionByGroupId(phone.own, id))?.nickname).toBe('周会');
});

test.each([
  { isPublic: 1, isMember: true },
  { isPublic: 0, isMember: false },
])('joining makes a conversation, applying makes none: %j', async ({ isPublic, isMember }) => {
  const id = friendsGroup({ isPublic });
  expect(await commands.joinGroup(id)).toBe(isMember);
  expect((await sessionDAO.getSessionByGroupId(phone.own, id)) !== null).toBe(isMember);
});

test('a group that was left goes from the conversation list at once', async () => {
  const id = friendsGroup({ isPublic: 1 });
  await commands.joinGroup(id);
  await commands.quitGroup(id);
  await waitFor(async () => expect(await sessionDAO.getSessionByGroupId(phone.own, id)).toBeNull());
});

test('a hidden conversation that is pinned, muted or given a tag shows again with its last message', async () => {
  const row = () => sessionDAO.getSessionByGroupId(phone.own, '7');
  const last = { userId: phone.own, groupId: '7', content: '周五见', msgType: 0, msgSeq: '5' };
  await sessionDAO.ensureSession(last);
  const before = await row();
  await sessionDAO.deleteSession(before?.id ?? '');
  await commands.showConversation('7');
  expect(await row()).toEqual(before);
});

test('a tag that could not be sent goes out after the next login', async () => {
  const { faults, database } = phone.service.context;
  const id = friendsGroup({ isPublic: 1 });
  await commands.joinGroup(id);
  const refused = deferred();
  const mend = faults.onRequest(({ path }) => {
    if (!path.endsWith('/editSessionRemark')) return undefined;
    refused.resolve();
    return { status: 503, body: '' };
  });
  await setGroupTag(id, '周三');
  await refused.promise;
  mend();

  (await import('../connection/coordinator')).getGlobalTCPManager().forceReconnect();
  const tags = collection<{ id: string; remark: string }>(database, 'im_conversation_remark');
  await waitFor(() => expect(tags.find()).toMatchObject([{ remark: '周三' }]));
});

test('the group that is opened is the current one, and the store says that its list is loading', async () => {
  const id = friendsGroup({ isPublic: 1 });
  await commands.joinGroup(id);
  useGroupStore.getState().setGroups([]);
  const opening = openGroup(id);
  expect(useGroupStore.getState().isLoading).toBe(true);
  await opening;
  const state = useGroupStore.getState();
  expect([state.isLoading, currentGroup(state)?.id]).toEqual([false, id]);
  expect(groupUserMap(state).get(phone.friend)).toMatchObject({ isOwner: true });
});

test('a group that was left unheard goes when it is opened, and its conversation does not bring it back', async () => {
  const id = friendsGroup({ isPublic: 1 });
  await commands.joinGroup(id);
  groupsOf(phone.service.context).removeMember(id, phone.own);
  await expect(openGroup(id)).rejects.toThrow('你不在该群聊中');
  await openGroup(id);
  expect([findGroup(id), await groupDAO.getGroupById(id)]).toEqual([undefined, null]);
});

test('a member who cannot be read hides nobody on the next page, and a repeated page is the last', async () => {
  const page = (name: string) =>
    Array.from({ length: 100 }, (_, index) => ({ userId: index ? name + index : null }));
  const pages = [page('a'), page('b')];
  const next = () => (pages.length > 1 ? pages.shift() : pages[0]);
  const mend = phone.service.context.faults.onRequest(({ path }) =>
    path.endsWith('/getGroupMember')
      ? { status: 200, body: { code: '000000', value: next() } }
      : undefined,
  );
  expect(await loadGroupMembers('7')).toHaveLength(198);
  mend();
});

test.each([
  ['names only ids', (userId: string) => ({ users: [userId] })],
  ['is a mere text', () => ({ msgContent: '王强加入了群聊' })],
])('a newcomer has a name among the members also where the push %s', async (_, told) => {
  const { context } = phone.service;
  const id = friendsGroup({ isPublic: 1 });
  await commands.joinGroup(id);
  await loadGroupMembers(id);
  const newcomer = context.accounts.byPhone('13800000003')?.id ?? '';
  groupsOf(context).addMember(id, newcomer);
  const data = { groupId: id, ...told(newcomer) };
  const raw = { type: CommandType.COMMON_DATA };
  handleGroupPush({ typeu: TypeuEnum.INVITE_TO_GROUP, data, raw }, { syncSessions: () => {} });
  await waitFor(() =>
    expect(useGroupStore.getState().groupMembers[id]).toContainEqual(
      expect.objectContaining({ userId: newcomer, userNickname: expect.stringMatching(/./) }),
    ),
  );
});

test('on a full device an invitation still tells who has joined', async () => {
  const group = await commands.createGroup({ groupName: '读书会', members: [] });
  const full = new Error('database or disk is full');
  const write = jest.spyOn(groupDAO, 'batchUpsertMembers').mockRejectedValue(full);
  const members = await commands.inviteToGroup(group?.id ?? '', [phone.friend]);
  write.mockRestore();
  expect(members.map(({ userId }) => userId)).toEqual([phone.own, phone.friend]);
});

test('members of whom the server knows no name are not asked for again with each list', async () => {
  const id = friendsGroup({ isPublic: 1 });
  await commands.joinGroup(id);
  const named = groupApi.getGroupMember;
  const ask = jest.spyOn(groupApi, 'getGroupMember').mockImplementation(async (...page) => {
    const { data, isLast } = await named(...page);
    return { data: data.map(member => ({ ...member, userNickname: undefined })), isLast };
  });
  await loadGroupMembers(id);
  ask.mockClear();
  await refreshGroups();
  expect(ask).not.toHaveBeenCalledWith(id, 1);
  ask.mockRestore();
});
