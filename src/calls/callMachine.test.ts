import {
  type Call,
  type CallEvent,
  type CallInfo,
  type Effect,
  NO_CALL,
  type Signal,
  step,
} from './callMachine';
import { statusOf } from './callTexts';

const aCall = (over: Partial<CallInfo> = {}): CallInfo => ({
  callId: 'ours',
  remoteUserId: 'li',
  remoteUserName: '李娜',
  isIncoming: false,
  callType: 'audio',
  callMode: 'single',
  participantIds: ['li'],
  signalTargetId: 'li',
  ...over,
});
const GROUP = { callMode: 'group', remoteUserId: 'team', participantIds: ['b', 'c', 'd'] } as const;
const inGroup = { ...GROUP, participantIds: [...GROUP.participantIds] };

const ring = (over?: Partial<CallInfo>): CallEvent => ({
  type: 'ring',
  call: aCall({ isIncoming: true, ...over }),
});
const hears = (type: Signal['type'], over?: Partial<Signal>, callId = 'ours'): CallEvent => ({
  type: 'signal',
  callId,
  signal: { type, ...over },
});

const calling: CallEvent[] = [{ type: 'place', call: aCall() }];
const connecting = [...calling, hears('accept')];
const talking: CallEvent[] = [...connecting, { type: 'joined' }];
const callingGroup: CallEvent[] = [{ type: 'place', call: aCall(inGroup) }];
const talkingToB: CallEvent[] = [
  ...callingGroup,
  hears('accept', { senderId: 'b' }),
  { type: 'joined' },
];
const joinedGroup: CallEvent[] = [ring(inGroup), { type: 'answer' }, { type: 'joined' }];

/** The last event comes 3725 seconds after the others. */
function run(before: CallEvent[], last: CallEvent) {
  const start = before.reduce<Call>((state, event) => step(state, event, 0)[0], NO_CALL);
  const [state, ...effects] = step(start, last, 3_725_000);
  return { state, did: effects.map(nameOf).join(' ') };
}

const nameOf = (effect: Effect) =>
  effect.type === 'send'
    ? [effect.signal, ...Object.values(effect.details ?? {})].join(':')
    : effect.type;

test.each<[string, CallEvent[], CallEvent, string, string]>([
  ['hung up', talking, { type: 'hangUp' }, '通话时长 62:05', 'hangup:3725'],
  ['hung up by the other', talking, hears('hangup', { duration: 75 }), '通话时长 01:15', ''],
  ['taken back', calling, { type: 'hangUp' }, '通话已结束', 'hangup:0'],
  ['declined here', [ring()], { type: 'hangUp' }, '已拒绝', 'reject:decline'],
  ['declined', calling, hears('reject'), '对方拒绝接听', ''],
  ['busy', calling, hears('reject', { reason: 'busy' }), '对方忙线中', ''],
  ['offline', calling, hears('reject', { reason: 'offline' }), '对方不在线', ''],
  ['unanswered', callingGroup, { type: 'ringTimeout' }, '对方无应答', 'cancel cancel cancel'],
  ['ringing with its caller gone', [ring()], { type: 'ringTimeout' }, '对方已取消', ''],
  ['taken back by its caller', [ring()], hears('cancel', { senderId: 'li' }), '对方已取消', ''],
  ['answered elsewhere', [ring()], hears('cancel', { senderId: 'me' }), '已在其他设备处理', ''],
  ['never sent', calling, { type: 'invited', unreached: ['li'] }, '发送邀请失败', 'hangup:0'],
  ['without its relay', talking, { type: 'relayLost' }, '通话中断', 'hangup:3725'],
  ['without a microphone', connecting, { type: 'failed', reason: '没有' }, '没有', 'hangup:0'],
  [
    'left by the caller of a group',
    [...talkingToB, hears('reject', { senderId: 'c' })],
    { type: 'hangUp' },
    '通话时长 62:05',
    'hangup:3725 hangup:3725 cancel',
  ],
  [
    'left by the last of a group',
    [...talkingToB, { type: 'invited', unreached: ['c'] }, { type: 'ringTimeout' }],
    hears('hangup', { senderId: 'b', duration: 5 }),
    '通话时长 62:05',
    '',
  ],
])('a call %s lets go of its media and says so', (_, before, last, text, sent) => {
  const { state, did } = run(before, last);
  expect([state.callState, statusOf(state), did]).toEqual([
    'ended',
    text,
    `release ${sent}`.trim(),
  ]);
  // The next one starts afresh.
  expect(step(state, ring({ callId: 'next' }), 0)[0]).toMatchObject({
    callState: 'ringing',
    endReason: null,
  });
});

test.each<[string, CallEvent[], CallEvent, string?]>([
  ["another call's hang-up", talking, hears('hangup', {}, 'theirs')],
  ['another caller, who hears "busy"', talking, ring({ callId: 'theirs' }), 'reject:busy'],
  ['a call placed over it', talking, { type: 'place', call: aCall({ callId: 'theirs' }) }],
  ['a second invitation that asks for video', joinedGroup, ring({ ...inGroup, callType: 'video' })],
  ['the time-out of its ringing', talking, { type: 'ringTimeout' }],
  ['a refusal in the group', talkingToB, hears('reject', { senderId: 'c' })],
  ['a further answer in the group', talkingToB, hears('accept', { senderId: 'c' })],
  ["another callee's hang-up", joinedGroup, hears('hangup', { senderId: 'c' })],
])('a running call is not disturbed by %s', (_, before, last, sent = '') => {
  const { state, did } = run(before, last);
  expect(state).toMatchObject({
    callState: 'connected',
    connectedAt: 0,
    currentCall: { callId: 'ours', callType: 'audio' },
  });
  expect(did).toBe(sent);
});

test.each<CallEvent>([{ type: 'joined' }, hears('accept')])(
  'an ended call stays ended when %j comes late',
  late => {
    const { state, did } = run([...connecting, hears('hangup')], late);
    expect([state.callState, did]).toEqual(['ended', '']);
  },
);
