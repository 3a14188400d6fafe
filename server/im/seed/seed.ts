/** Gives a new service some weeks of conversation, so that there is something to read and to search. */

import { MsgTypeCode } from '../../../src/core/messages/kinds';
import { DAY, HOUR } from '../../../src/core/time/durations';
import type { Account, Context, OutgoingMessage, Place } from '../../context';
import { friendshipsOf } from '../../friends/friendships';
import { groupsOf } from '../../groups/groups';
import { pictureOf } from '../../people/people';
import { createChat } from '../chat/chat';
import { LAST } from '../chat/messages';
import { createConversations } from '../conversations/conversations';
import { attachment } from './seedAttachments';
import { type Dialogue, GROUP, GROUP_NAME, LONG_HISTORY, PAIRS } from './seedTexts';

const SPEAKERS = '张李王刘';
const LONG_HISTORY_DAYS = 160;
const SECOND = 1_000;
/** From midnight UTC to the start of work in Beijing. */
const START_OF_WORK = 1 * HOUR;

/** The first four people become friends and members of groups. Phones hear nothing of it. */
export function seedConversations(context: Context, people: readonly Account[]): void {
  const { accounts, changes } = context;
  let clock = context.now();
  const past: Context = { ...context, now: () => clock, push: { notify() {} } };
  const friendships = friendshipsOf(past);
  const groups = groupsOf(past);
  const conversations = createConversations(past);
  const chat = createChat(past, conversations, { push() {}, withdraw() {} });
  const idOf = (speaker: string | undefined) => people[SPEAKERS.indexOf(speaker ?? '')]?.id ?? '';
  const ids = [...SPEAKERS].map(idOf);
  const workdays = lastWorkdays(context.now(), LONG_HISTORY_DAYS);

  function speak(
    dialogue: Dialogue,
    startsAt: number,
    placeFrom: (speaker: string) => Place,
  ): void {
    clock = startsAt;
    for (const [at, line] of dialogue.entries()) {
      clock += (15 + ((at * 37 + line.length * 11) % 140)) * SECOND;
      const [speaker = '', mark] = line;
      const kind = mark === '#' ? MsgTypeCode.markdown : MsgTypeCode.text;
      const to = placeFrom(speaker);
      const said =
        mark === '+' ? attachment(context, line.slice(2)) : { kind, content: line.slice(2) };
      const seq = chat.post({ from: idOf(speaker), to, ...said });
      if (mark === '!') chat.messages.recall(seq);
    }
  }

  /** The newest dialogue is of the last working day, each at another time of the day. */
  function speakDaily(
    dialogues: readonly Dialogue[],
    hour: number,
    placeFrom: (speaker: string) => Place,
  ): void {
    for (const [at, dialogue] of dialogues.entries()) {
      const day = workdays[dialogues.length - 1 - at] ?? 0;
      speak(
        dialogue,
        day + START_OF_WORK + hour * HOUR + ((at * 23) % 50) * 60 * SECOND,
        placeFrom,
      );
    }
  }

  function talkInPairs(
    { between, days }: { between: string; days: readonly Dialogue[] },
    hour: number,
  ) {
    const [one, other] = between;
    friendships.befriend(idOf(one), idOf(other));
    speakDaily(days, hour, speaker => ({ friendId: idOf(speaker === one ? other : one) }));
  }

  function talkInGroup(): void {
    clock = (workdays[GROUP.length - 1] ?? 0) + START_OF_WORK;
    const [founder = '', ...others] = ids;
    const groupId = groups.create(GROUP_NAME, founder);
    groups.change(groupId, { avatar: pictureOf(accounts, ids) });
    for (const id of ids) groups.addMember(groupId, id, founder);
    const names = others.map(id => accounts.byId(id)?.nickname).join('、');
    const content = `${accounts.byId(founder)?.nickname}邀请${names}加入了群聊`;
    chat.post({ from: founder, to: { groupId }, kind: MsgTypeCode.action, content });
    speakDaily(GROUP, 6, () => ({ groupId }));
    // The last lines are new to everybody but the one who wrote last.
    for (const id of ids) conversations.read(id, { groupId }, beforeLast(groupId));
  }

  /** The second person's group asks for approval, and the fourth is waiting for it. */
  function foundGuardedGroup(): void {
    const [first = '', owner = '', third = '', applicant = ''] = ids;
    clock = (workdays[GROUP.length] ?? 0) + START_OF_WORK;
    const groupId = groups.create('测试交流群', owner);
    const members = [owner, first, third];
    groups.change(groupId, {
      avatar: pictureOf(accounts, members),
      approval: 1,
      announcement: '入群需要审核。提问题时请附上复现步骤。',
    });
    for (const id of members) groups.addMember(groupId, id, owner);
    groups.setAdministrator(groupId, first, true);
    speak(['李 测试相关的问题都发到这个群里吧', '王 好的'], clock, () => ({ groupId }));
    for (const id of ids) conversations.read(id, { groupId }, LAST);
    groups.requestToJoin(groupId, applicant, '我是开发刘洋，想跟进测试反馈');
  }

  const beforeLast = (conversation: string) =>
    chat.messages.page({
      userId: ids[0] ?? '',
      conversation,
      direction: 'LATEST',
      cursor: '0',
      limit: 3,
    }).messages[0]?.seq ?? LAST;

  changes.run(() => {
    talkInPairs({ between: LONG_HISTORY.between, days: longHistory() }, 1);
    for (const [at, pair] of PAIRS.entries()) talkInPairs(pair, 1.5 + at);
    for (const id of ids) {
      for (const friendId of ids) conversations.read(id, { friendId }, LAST);
    }
    talkInGroup();
    foundGuardedGroup();
  });
}

/** The start of work in Beijing, so many days back. */
export const morningAgo = (context: Context, days: number) =>
  (Math.floor(context.now() / DAY) - days) * DAY + START_OF_WORK;

/** For what the service's assistants said long ago: it has been read, and phones hear nothing of it. */
export function postedLongAgo(context: Context, since = morningAgo(context, 30)) {
  let clock = since;
  const past: Context = { ...context, now: () => clock, push: { notify() {} } };
  const conversations = createConversations(past);
  const chat = createChat(past, conversations, { push() {}, withdraw() {} });
  return (message: OutgoingMessage & { to: { friendId: string } }): string =>
    context.changes.run(() => {
      clock += 10 * 60 * SECOND;
      const seq = chat.post(message);
      conversations.read(message.to.friendId, { friendId: message.from }, LAST);
      return seq;
    });
}

function longHistory(): Dialogue[] {
  const { days, slots } = LONG_HISTORY;
  return Array.from({ length: LONG_HISTORY_DAYS }, (_, day) =>
    (days[(day * 3) % days.length] ?? []).map(line =>
      line.replace(/\{(客户|功能|数)\}/g, (_whole, slot: keyof typeof slots) => {
        const choices = slots[slot];
        return choices[Math.floor(day / 2 + day / days.length) % choices.length] ?? '';
      }),
    ),
  );
}

/** Midnights in Beijing of past Mondays to Fridays, the newest first. */
function lastWorkdays(now: number, count: number): number[] {
  const days: number[] = [];
  const today = Math.floor((now + 8 * HOUR) / DAY) * DAY;
  for (let day = today - DAY; days.length < count; day -= DAY) {
    const weekday = new Date(day).getUTCDay();
    if (weekday !== 0 && weekday !== 6) days.push(day);
  }
  return days;
}
