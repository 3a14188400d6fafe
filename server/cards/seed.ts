/** What the service's assistants sent some weeks ago: one card of each kind that they know. */

import { CustomMsgType, MsgTypeCode } from '../../src/core/messages/kinds';
import { HOUR } from '../../src/core/time/durations';
import type { EventType } from '../../src/schedules/schedule';
import { approvalsOf } from '../company/approvals';
import type { Account, Context } from '../context';
import type { Seed } from '../feature';
import { morningAgo, postedLongAgo } from '../im/seed/seed';
import { eventsOf } from '../schedules/events';
import { outingCard } from './outingCard';

/** Gives the interactive cards among them. */
export function seedCards(context: Context, seed: Seed): { id: string; userId: string }[] {
  const post = postedLongAgo(context);
  return seed.people.slice(0, 4).map((person, place, readers) => {
    const colleague = readers[(place + 1) % readers.length] ?? person;
    const to = { friendId: person.id };
    for (const ext of customCards(context, seed, { person, colleague })) {
      post({ from: 'bot_message', to, kind: MsgTypeCode.custom, content: ext.title, ext });
    }
    const outing = { kind: MsgTypeCode.card, content: outingCard({}), ext: { cardVersion: 1 } };
    return { id: post({ from: 'bot_operate', to, ...outing }), userId: person.id };
  });
}

function customCards(
  context: Context,
  { company, people }: Seed,
  { person, colleague }: { person: Account; colleague: Account },
) {
  const { address, nextId } = context;
  const then = morningAgo(context, 30) + 5 * HOUR;
  const date = new Date(then).toISOString().slice(0, 10);
  const events = eventsOf(context);
  // Not one of the readers: they would see another's event of the same name beside their own.
  const organizer = people[4] ?? colleague;
  const planned = (eventType: EventType, title: string, start: number) => {
    const event = events.put({
      ...events.blank(organizer.id),
      eventType,
      title,
      startsAt: new Date(start).toISOString(),
      endsAt: new Date(start + HOUR).toISOString(),
      timezone: 'Asia/Shanghai',
      location: '三楼会议室',
      attendees: [{ userId: person.id, responseStatus: 'accepted' }],
    });
    const { startsAt, endsAt, timezone, location, organizerName, attendees } = events.show(event);
    const facts = { title, startsAt, endsAt, timezone, location, organizerName, attendees };
    return { eventId: event.id, ...facts };
  };
  const leave = approvalsOf(context).put({
    id: nextId(),
    tenantId: company.tenantId,
    applicantId: person.id,
    kind: '请假',
    reason: '家中有事，请假一天',
    status: 1,
    createdAt: then - 4.5 * HOUR,
  });
  return [
    {
      customType: CustomMsgType.INVITE_CARD,
      title: '企业邀请',
      content: `欢迎你加入 ${company.name}`,
      link: { text: '查看详情', url: `${address}/pages/onboarding` },
    },
    {
      customType: CustomMsgType.PRODUCT_CARD,
      title: '入职礼包',
      name: '入职礼包',
      price: 0,
      image: `${address}/pages/pictures/onboarding.png`,
    },
    {
      customType: CustomMsgType.CUSTOMER_INVITE_CARD,
      title: '邀请您成为客户',
      inviterId: colleague.id,
      inviterNickname: colleague.nickname,
      companyName: company.name,
      orgId: String(company.tenantId),
    },
    { customType: CustomMsgType.SCHEDULE_CARD, ...planned('schedule', '季度规划', then) },
    { customType: CustomMsgType.MEETING_CARD, ...planned('meeting', '需求评审', then + 2 * HOUR) },
    {
      customType: CustomMsgType.REMINDER_CARD,
      title: '消息提醒',
      sourceConversationId: colleague.id,
      sourceConversationName: colleague.nickname,
      sourceContent: '周五前提交季度总结',
      remindAt: then,
    },
    {
      customType: CustomMsgType.CHECKIN_CARD,
      title: '考勤打卡',
      date,
      items: [{ label: '上班', value: '08:56' }],
      remark: '今日考勤正常',
    },
    {
      customType: CustomMsgType.APPROVAL_CARD,
      title: '请假申请',
      applicant: person.nickname,
      companyName: company.name,
      applyTime: `${date} 09:30`,
      status: leave.status,
      tenantId: String(company.tenantId),
      urls: [{ terminal: 'mobile', url: `${address}/pages/index/workFlow` }],
    },
    {
      customType: CustomMsgType.OFFICIAL_NOTICE,
      title: '办公网络升级',
      content: '办公网络将进行升级，期间可能短暂中断。',
      link: { text: '查看详情', url: `${address}/pages/notice-network` },
    },
  ];
}
