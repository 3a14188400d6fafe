/** One whole phone against the service; the other is on a script. */
import { waitFor } from '@testing-library/react-native';
import { TestPhone } from '../../server/testing/testPhone';
import { sound } from '../../test/doubles/pcm';
import { startPhone } from '../../test/phone';
import { useAuthStore } from '../auth/authStore';
import { clearLocalAuth } from '../auth/signOut';
import { deferred } from '../core/async/deferred';
import { TypeuEnum } from '../im/connection/protocol';
import { handleCallSignal } from '../im/handlers/calls';
import type { ActivityState } from '../platform/system/activity.types';

const mockActivity = { state: 'active', listeners: new Set<(state: ActivityState) => void>() };
jest.mock('../platform/system/activity', () => ({
  appActivity: {
    current: () => mockActivity.state,
    subscribe(listener: (state: ActivityState) => void) {
      mockActivity.listeners.add(listener);
      return () => mockActivity.listeners.delete(listener);
    },
  },
}));
jest.mock('../platform/audio/pcm', () => require('../../test/doubles/pcm'));
jest.mock('../core/device/permissions', () => ({
  permissions: { request: async () => 'granted' },
}));
jest.mock('../platform/network/reachability', () => ({
  reachability: { subscribe: () => () => {} },
}));
jest.mock('../im/messages/notificationSounds');
for (const level of ['debug', 'warn'] as const) jest.spyOn(console, level).mockImplementation();

let phone: Awaited<ReturnType<typeof startPhone>>;
let calls: typeof import('./callService');

beforeAll(async () => {
  phone = await startPhone();
  calls = await import('./callService');
  calls.watchCalls();
});
afterAll(() => phone.stop());

const reaches = (state: string) =>
  waitFor(() => expect(calls.useCallStore.getState().callState).toBe(state));
const openDevices = () => [sound.microphones.size, sound.players.size];

async function answer(callId: string): Promise<void> {
  await phone.friendsPhone.ask(TypeuEnum.CALL_INVITE, { callId, calleeId: phone.own });
  await reaches('ringing');
  calls.acceptCall();
}

function setActivity(state: ActivityState): void {
  mockActivity.state = state;
  for (const listener of mockActivity.listeners) listener(state);
}

test('a microphone that opens after the other side has hung up is closed again', async () => {
  const opening = deferred();
  sound.opening = opening.promise;
  await answer('slow');
  await waitFor(() => expect(sound.players.size).toBe(1));
  await phone.friendsPhone.ask(TypeuEnum.CALL_HANGUP, { callId: 'slow' });
  await reaches('ended');
  opening.resolve();
  await new Promise(resolve => setTimeout(resolve));
  expect(openDevices()).toEqual([0, 0]);
  await reaches('ended');
});

test('an invitation that is repeated after its call, when a broken line is back, rings nobody', async () => {
  const repeat = (callId: string) =>
    handleCallSignal({ type: 'invite', data: { callId, callerId: phone.friend } });
  await answer('over');
  repeat('while the line was busy');
  calls.hangup();
  for (const state of ['ended', 'idle']) {
    repeat('over');
    repeat('while the line was busy');
    expect(calls.useCallStore.getState().callState).toBe(state);
    calls.resetCall();
  }
});

test.each(['too late', 'without a network'])(
  'who answers here %s leaves the call alone that they have answered on another phone',
  async callId => {
    const { getGlobalTCPManager } = await import('../im/connection/coordinator');
    const token = String(useAuthStore.getState().accessToken);
    const login = { userId: phone.own, token, device: 3 };
    const other = await TestPhone.logIn(phone.service.imPort, login);
    await phone.friendsPhone.ask(TypeuEnum.CALL_INVITE, { callId, calleeId: phone.own });
    await reaches('ringing');
    const holdBack = phone.service.faults.onPacket(({ typeu }) =>
      typeu === TypeuEnum.CALL_CANCEL ? 'drop' : undefined,
    );
    await other.ask(TypeuEnum.CALL_ACCEPT, { callId });
    holdBack();
    if (callId !== 'too late') {
      jest.spyOn(getGlobalTCPManager(), 'connect').mockRejectedValueOnce(new Error('offline'));
    }
    calls.acceptCall();
    await reaches('ended');
    // Behind whatever the end has sent.
    await getGlobalTCPManager().sendCallActivity({ callId });
    await phone.friendsPhone.ask(TypeuEnum.CALL_HANGUP, { callId });
    await other.push(TypeuEnum.CALL_HANGUP);
    await other.leave();
  },
);

test('a call can be answered while the connection is coming back', async () => {
  const { getGlobalTCPManager } = await import('../im/connection/coordinator');
  await phone.friendsPhone.ask(TypeuEnum.CALL_INVITE, { callId: 'broken', calleeId: phone.own });
  await reaches('ringing');
  const cut = phone.service.faults.onPacket((_, { userId }) =>
    userId === phone.own ? 'disconnect' : undefined,
  );
  getGlobalTCPManager().syncSessions('0', true);
  await waitFor(() => expect(getGlobalTCPManager().isConnected()).toBe(false));
  cut();
  calls.acceptCall();
  await reaches('connected');
  calls.hangup();
});

test('a hang-up is heard while the user looks at another app; back here they can call at once', async () => {
  await answer('away');
  await reaches('connected');
  setActivity('background');
  // Android runs no timers then.
  const { setTimeout: start } = globalThis;
  const timers = jest.spyOn(globalThis, 'setTimeout').mockImplementation(() => start(() => {}));
  await phone.friendsPhone.ask(TypeuEnum.CALL_HANGUP, { callId: 'away', duration: 75 });
  await reaches('ended');
  expect(calls.useCallStore.getState().callDuration).toBe(75);
  await waitFor(() => expect(phone.service.context.im.isOnline(phone.own)).toBe(false));
  timers.mockRestore();
  setActivity('active');
  calls.startCall({ remoteUserId: phone.friend });
  await phone.friendsPhone.push(TypeuEnum.CALL_INVITE);
  calls.hangup();
});

test('a group is rung by its name, not by the tag under which the caller has it', async () => {
  const { getGlobalTCPManager } = await import('../im/connection/coordinator');
  const { useGroupStore } = await import('../im/groups/groupStore');
  const invite = jest.spyOn(getGlobalTCPManager(), 'sendCallInvite').mockResolvedValueOnce();
  useGroupStore.getState().setGroups([{ id: 'team', groupName: '项目组', owner: phone.own }]);
  calls.startCall({ remoteUserId: 'team', remoteUserName: '难缠的客户', callMode: 'group' });
  await waitFor(() => expect(invite).toHaveBeenCalledTimes(1));
  expect(invite.mock.lastCall?.[1]).toMatchObject({ groupName: '项目组' });
  expect(calls.useCallStore.getState().currentCall?.remoteUserName).toBe('难缠的客户');
  calls.resetCall();
});

test('signing out ends the call on both sides', async () => {
  await answer('last');
  await reaches('connected');
  expect(openDevices()).toEqual([1, 1]);
  await clearLocalAuth();
  expect(openDevices()).toEqual([0, 0]);
  await phone.friendsPhone.next(({ typeu }) => typeu === TypeuEnum.CALL_HANGUP);
});
