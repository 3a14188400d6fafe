import { useAuthStore } from '../../auth/authStore';
import { type Friend, useFriendStore } from '../people/friendStore';
import { handleCallSignal, onIncomingCall } from './calls';

test('a call rings, unless the user placed it on another device', () => {
  jest.spyOn(console, 'debug').mockImplementation();
  useAuthStore.setState({ user: { id: '1', phone: '13800000001' } });
  const ring = jest.fn();
  onIncomingCall(ring);
  const invite = { callId: 'c', callerId: '2-4', callerName: '李娜', call_type: 'video' };
  for (const callerId of ['13800000001', '1-3'])
    handleCallSignal({ type: 'invite', data: { ...invite, callerId } });
  handleCallSignal({ type: 'invite', data: { callId: 'without a caller' } });
  handleCallSignal({ type: 'cancel', data: invite });
  expect(ring).not.toHaveBeenCalled();

  handleCallSignal({ type: 'invite', data: invite });
  handleCallSignal({ type: 'invite', data: { ...invite, callMode: 'group', groupId: 7 } });
  expect(ring.mock.calls).toEqual([
    [expect.objectContaining({ remoteUserId: '2', remoteUserName: '李娜', callType: 'video' })],
    [expect.objectContaining({ remoteUserId: '7', remoteUserName: '群语音聊天', groupId: '7' })],
  ]);
});

test.each(['friends', 'customers'])('%s ring under the name that the user has given them', list => {
  const caller = { userId: '2', name: '李娜', remark: '小李' } as Friend;
  useFriendStore.setState({ friends: [], customers: [], [list]: [caller] });
  const ring = jest.fn();
  const stop = onIncomingCall(ring);
  handleCallSignal({ type: 'invite', data: { callId: 'c', callerId: '2', callerName: '李娜' } });
  stop();
  expect(ring).toHaveBeenCalledWith(expect.objectContaining({ remoteUserName: '小李' }));
});

test('a call that comes before anybody listens rings then, unless it was called off', () => {
  const ring = jest.fn();
  onIncomingCall(() => {})();
  handleCallSignal({ type: 'invite', data: { callId: 'over', callerId: '2' } });
  handleCallSignal({ type: 'hangup', data: { callId: 'over' } });
  handleCallSignal({ type: 'invite', data: { callId: 'waiting', callerId: '3' } });
  onIncomingCall(ring)();
  onIncomingCall(ring);
  expect(ring.mock.calls).toEqual([[expect.objectContaining({ callId: 'waiting' })]]);
});
