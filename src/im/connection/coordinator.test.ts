/** One phone with everything behind its screens, and another person on a scripted one. */

import type { Service } from '../../../server/service';
import type { TestPhone } from '../../../server/testing/testPhone';
import { setActivity } from '../../../test/doubles/activity';
import { signIn, startPhone } from '../../../test/phone';
import { useAuthStore } from '../../auth/authStore';
import { completeAuthentication } from '../../auth/completeAuthentication';
import { clearLocalAuth } from '../../auth/signOut';
import { syncEmitter } from '../../core/events';
import { showAlert } from '../../platform/dialogs/alert';
import { friendDAO, groupDAO, messageDAO, sessionDAO, syncDAO } from '../../storage';
import { syncRuntime } from '../../storage/sync/syncRuntime';
import { useCsStore } from '../customerService/csStore';
import { useGroupStore } from '../groups/groupStore';
import { openGroup } from '../groups/groupSync';
import { handleProfilePush } from '../handlers/people';
import { useMessageStore } from '../messages/messageStore';
import { findSession } from '../messages/peer';
import { friendApi } from '../people/friendApi';
import { useFriendStore } from '../people/friendStore';
import { CommandType, TypeuEnum } from './protocol';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
const mockNetwork = { report: (_: { isConnected: boolean; type?: string }) => {} };
jest.mock('../../platform/network/reachability', () => ({
  reachability: {
    subscribe: (listener: typeof mockNetwork.report) => {
      const { report } = mockNetwork;
      mockNetwork.report = state => {
        report(state);
        listener(state);
      };
    },
  },
}));
jest.mock('../messages/notificationSounds', () => ({ playSound: jest.fn() }));
jest.mock('../../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));

let service: Service;
let coordinator: typeof import('./coordinator');
let own: string;
let friend: string;
let friendsPhone: TestPhone;
let phone: Awaited<ReturnType<typeof startPhone>>;

beforeAll(async () => {
  for (const level of ['debug', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
  phone = await startPhone();
  ({ service, own, friend, friendsPhone } = phone);
  coordinator = await import('./coordinator');
});

afterAll(() => phone.stop());

const write = (msgContent: string) =>
  friendsPhone.ask(TypeuEnum.SINGLE_CHAT, {
    to: own,
    groupId: null,
    msgType: 0,
    msgContent,
    ext: null,
  });

async function until(isTrue: () => unknown | Promise<unknown>) {
  for (const end = Date.now() + 15_000; !(await isTrue()); ) {
    if (Date.now() > end) throw new Error(`never: ${isTrue}`);
    await new Promise(resolve => setTimeout(resolve, 5));
  }
}

const unread = async () => (await sessionDAO.getSessionByFriendId(own, friend))?.unread_num;

/** The newest messages of the conversation, newest first. */
async function written(limit: number) {
  const combineId = messageDAO.generateCombineId(own, friend);
  const rows = await messageDAO.getMessagesByCombineId(combineId, 1, limit);
  return rows.map(row => row.msg_content);
}

beforeEach(() => until(() => coordinator.getGlobalTCPManager().isLoggedIn));

test('signing in also loads what REST services know', async () => {
  await until(() => useFriendStore.getState().friends.length > 0);
  await until(() => useGroupStore.getState().groups.length > 0);
  expect(await sessionDAO.getSessionsByUserId(own)).not.toEqual([]);
});

test('what was written while the app was away is there when it returns, once', async () => {
  const before = (await unread()) ?? 0;
  setActivity('background');
  await write('one');
  await write('two');
  expect(await written(1)).not.toEqual(['two']);
  setActivity('active');
  await until(async () => (await unread()) === before + 2);
  expect(await written(2)).toEqual(['two', 'one']);
});

test('what had failed may come at each return of the app, not when a login is refused', async () => {
  const hear = jest.fn();
  const stop = syncEmitter.on('backOnline', hear);
  coordinator.getGlobalTCPManager().emit('loginAck', { code: 1 });
  expect(hear).not.toHaveBeenCalled();
  setActivity('background');
  setActivity('active');
  await until(() => hear.mock.calls.length > 0);
  stop();
});

test('a message on which the connection broke comes again on the next one', async () => {
  const before = (await unread()) ?? 0;
  const heal = service.faults.onPacket((packet, { direction, userId }) =>
    userId === own && direction === 'out' && packet.typeu === TypeuEnum.SINGLE_CHAT
      ? 'disconnect'
      : undefined,
  );
  await write('three');
  await until(() => !coordinator.getGlobalTCPManager().isConnected());
  heal();
  await until(async () => (await written(1))[0] === 'three');
  await write('four');
  await until(async () => (await unread()) === before + 2);
  expect(await written(3)).toEqual(['four', 'three', 'two']);
});

test('a connection that falls silent on the way out of the Wi-Fi is renewed at once', async () => {
  mockNetwork.report({ isConnected: true, type: 'WIFI' });
  let isSilent = true;
  const stop = service.faults.onPacket(({ type }, { userId }) => {
    isSilent &&= type !== CommandType.LOGIN;
    return isSilent && userId === own ? 'drop' : undefined;
  });
  mockNetwork.report({ isConnected: true, type: 'CELLULAR' });
  await write('outside');
  await until(async () => (await written(1))[0] === 'outside');
  stop();
});

test('a conversation that was deleted offline stays when somebody had written meanwhile', async () => {
  setActivity('background');
  await write('five');
  await syncRuntime.enqueueSessionCommand(TypeuEnum.SESSION_DELETE_SYNC, { friendId: friend });
  await sessionDAO.deleteSession((await sessionDAO.getSessionByFriendId(own, friend))?.id ?? '');
  // After a long absence all messages come anew.
  service.context.im.forgetChanges(own);
  setActivity('active');
  await until(async () => (await syncDAO.listOutbox()).length === 0);
  await syncRuntime.run();
  expect(await sessionDAO.getSessionByFriendId(own, friend)).toMatchObject({ content: 'five' });
});

test('a token that the server no longer takes is renewed', async () => {
  setActivity('background');
  useAuthStore.setState({ accessToken: 'withdrawn' });
  setActivity('active');
  await until(() => coordinator.getGlobalTCPManager().isLoggedIn);
  expect(useAuthStore.getState().accessToken).not.toBe('withdrawn');
});

test('a group appears, changes and goes as its owner says', async () => {
  const groupNamed = (name: string) =>
    useGroupStore.getState().groups.find(group => group.groupName === name);
  await friendsPhone.ask(TypeuEnum.CREATE_GROUP, {
    group: { groupName: '周末爬山', members: [own], isPublic: 0, allowInvites: 1, forbidden: 0 },
  });
  await until(() => groupNamed('周末爬山'));
  const id = groupNamed('周末爬山')?.id ?? '';

  await friendsPhone.ask(TypeuEnum.MODIFY_GROUP, { group: { id, groupName: '周末骑车' } });
  await until(async () => (await groupDAO.getGroupById(id))?.group_name === '周末骑车');
  expect(groupNamed('周末骑车')).toMatchObject({ id, owner: friend });

  await friendsPhone.ask(TypeuEnum.DISSOLVE_GROUP, { groupId: id });
  await until(async () => (await groupDAO.getGroupById(id)) === null);
  expect(groupNamed('周末骑车')).toBeUndefined();
});

test('a change of a group that the server refuses after its receipt is taken back', async () => {
  const { groups, applyGroupEvent } = useGroupStore.getState();
  const { id, groupName } = groups[0] ?? { id: '', groupName: '' };
  await openGroup(id);
  const isAdmin = () =>
    useGroupStore.getState().groupMembers[id]?.find(({ userId }) => userId === friend)
      ?.administrator === 1;
  applyGroupEvent({ kind: 'modify', groupId: id, patch: { groupName: '违规群名' } });
  applyGroupEvent({ kind: 'setAdmin', groupId: id, userId: friend });
  expect(isAdmin()).toBe(true);
  await until(async () => (await groupDAO.getGroupById(id))?.group_name === '违规群名');

  service.context.im.send([own], TypeuEnum.MODIFY_GROUP, '群名含有敏感词');
  await until(async () => (await groupDAO.getGroupById(id))?.group_name === groupName);
  await until(async () => (await sessionDAO.getSessionByGroupId(own, id))?.nickname === groupName);
  await until(() => !isAdmin());
});

test('the user reads why a message can’t be recalled', () => {
  const refusal = { typeu: TypeuEnum.MESSAGE_RECALL, data: '消息已超过2分钟', raw: { type: 2 } };
  coordinator.getGlobalTCPManager().emit('groupEvent', refusal);
  expect(showAlert).toHaveBeenCalledWith('提示', '消息已超过2分钟');
});

test('what others have it told a hundred times, the app asks for a few times', async () => {
  const asked: unknown[] = [];
  const stops = [
    service.faults.onRequest(({ path }) => void asked.push(path)),
    service.faults.onPacket(({ typeu }, { direction }) => {
      const { SESSION_PAGE, SESSION_READ_SYNC, SYNC_COMMAND_ACK } = TypeuEnum;
      if (direction === 'in' && (typeu === SESSION_PAGE || typeu === SESSION_READ_SYNC)) {
        asked.push(typeu);
      }
      return typeu === SYNC_COMMAND_ACK ? 'drop' : undefined;
    }),
  ];
  const position = { friendId: friend, readMsgSeq: '1' };
  await syncRuntime.enqueueSessionCommand(TypeuEnum.SESSION_READ_SYNC, position);
  const { FRIEND_HANDLE, CREATE_GROUP, SESSION_PREF_SYNC } = TypeuEnum;
  for (const typeu of [FRIEND_HANDLE, CREATE_GROUP, SESSION_PREF_SYNC]) {
    for (let count = 0; count < 100; count += 1) service.context.im.send([own], typeu, { count });
  }
  await write('after all that');
  await until(async () => (await written(1))[0] === 'after all that');
  expect(asked.length).toBeLessThan(40);
  for (const stop of stops) stop();
});

test('what the person opens does not wait behind a hundred colleagues with new pictures', async () => {
  const profiles: string[] = [];
  const stop = service.faults.onRequest(({ path }) => {
    if (path.endsWith('/getFriendBasicProfile')) profiles.push(path);
    return { delay: 5 };
  });
  for (let count = 0; count < 100; count += 1) {
    service.context.im.send([own], TypeuEnum.USER_PROFILE_CHANGED, { userId: `${count}` });
  }
  await until(() => profiles.length > 0);
  await friendApi.getFriendApplyCount();
  expect(profiles.length).toBeLessThan(10);
  stop();
});

test('customer service answers, hands over to a person and ends', async () => {
  const { entry, handoff, close, reset } = useCsStore.getState();
  expect(await entry()).toBe(useCsStore.getState().botUsername);
  expect(useCsStore.getState()).toMatchObject({ status: 'BOT', entering: false });
  await write('seven');
  await until(async () => (await written(1))[0] === 'seven');
  // As after a new start.
  reset();
  setActivity('background');
  setActivity('active');
  await until(() => useCsStore.getState().status === 'BOT');
  expect(await handoff()).toBe(true);
  await until(() => useCsStore.getState().status !== 'BOT');
  expect(await close()).toBe(true);
  expect(useCsStore.getState().status).toBe('CLOSED');
});

test('whoever is no friend gets no message, but stands in the list by their name', async () => {
  const { sendMessage } = await import('../messages/sendMessage');
  const peer = { id: service.context.accounts.byPhone('13800000006')?.id ?? '', isGroup: false };
  const { accepted } = sendMessage(peer, { type: 'text', content: '在吗' });
  await expect(accepted).rejects.toThrow('对方还不是你的好友');
  await until(async () => (await findSession(peer, own))?.nickname === '杨帆');
});

test('a stranger with a new name does not become a friend', async () => {
  const stranger = service.context.accounts.byPhone('13800000005')?.id ?? '';
  const conversation = { userId: own, friendId: stranger, content: '', msgType: 0, msgSeq: '0' };
  await sessionDAO.ensureSession(conversation);
  await handleProfilePush({ userId: `${stranger}-4` });
  expect(await friendDAO.getFriendByFriendId(own, stranger)).toBeNull();
  expect(await sessionDAO.getSessionByFriendId(own, stranger)).toMatchObject({ nickname: '陈静' });
});

test('after signing out nothing is left, and the next person is online', async () => {
  await clearLocalAuth();
  expect(coordinator.getGlobalTCPManager().getState()).toBe('disconnected');
  expect(useFriendStore.getState().friends).toEqual([]);
  expect(useMessageStore.getState().conversations).toEqual([]);

  const next = await completeAuthentication(await signIn('13800000003'));
  await until(() => coordinator.getGlobalTCPManager().isLoggedIn);
  await until(async () => (await sessionDAO.getSessionsByUserId(next.id)).length > 0);
});

test('ten sign-ins in a row leave no timer, listener or socket behind', async () => {
  const signInAndOut = async () => {
    await completeAuthentication(await signIn('13800000001'));
    await until(() => coordinator.getGlobalTCPManager().isLoggedIn);
    await clearLocalAuth();
    await until(() => !service.context.im.isOnline(own));
  };
  const inUse = () => {
    const timers = process.getActiveResourcesInfo().filter(kind => kind === 'Timeout').length;
    const manager = coordinator.getGlobalTCPManager();
    const names = ['message', 'stateChange', 'syncDelta'] as const;
    const heard = names.map(name => manager.listenerCount(name));
    return { timers, heard, announced: syncEmitter.listenerCount('sessionsChanged') };
  };
  await signInAndOut();
  const before = inUse();
  for (let count = 0; count < 10; count += 1) await signInAndOut();
  const after = inUse();
  // One of an earlier test may have ended meanwhile.
  expect(after).toEqual({ ...before, timers: Math.min(before.timers, after.timers) });
});
