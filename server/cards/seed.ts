/** What the service's assistants sent some weeks ago: one card of each kind that they know. */
import { CustomMsgType, MsgTypeCode } from '../../src/core/messages/kinds';
import type { Account, Context } from '../context';
import type { Seed } from '../feature';
import { postedLongAgo } from '../im/seed';
import { outingCard } from './outingCard';

const HOUR = 3_600_000;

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
  { address, now }: Context,
  { company }: Seed,
  { person, colleague }: { person: Account; colleague: Account },
) {
  const then = Math.floor(now() / (24 * HOUR) - 30) * 24 * HOUR + 6 * HOUR;
  const date = new Date(then).toISOString().slice(0, 10);
  const event = {
    startsAt: new Date(then).toISOString(),
    endsAt: new Date(then + HOUR).toISOString(),
    timezone: 'Asia/Shanghai',
    location: '三楼会议室',
    organizerName: colleague.nickname,
    attendees: [{ userId: person.id, userName: person.nickname, responseStatus: 'accepted' }],
  };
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
    { customType: CustomMsgType.SCHEDULE_CARD, title: '季度规划', ...event },
    { customType: CustomMsgType.MEETING_CARD, title: '产品周会', ...event },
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
      items: [
        { label: '上班', value: '08:56' },
        { label: '下班', value: '18:12' },
      ],
      remark: '今日考勤正常',
    },
    {
      customType: CustomMsgType.APPROVAL_CARD,
      title: '请假申请',
      applicant: person.nickname,
      companyName: company.name,
      applyTime: `${date} 09:30`,
      status: 1,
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
