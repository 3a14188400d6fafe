/** One example of each custom card. */
import { CustomMsgType } from '../../core/messages/kinds';
import { EXAMPLE_SENDER, example, MsgType, sampleIcon, samplePage } from './example';

/**
 * Makes messages of the type CUSTOM, in which `content` is a short text and `extra` holds the data
 * of the card. `extra.customType` tells the cards apart, and the fields beside it differ from one
 * to the next. `example` completes each message, and `messageExamples` spreads the finished list
 * at its end, so labels must be unique across both. EVENT holds what the schedule and meeting
 * cards have in common, and the reminder takes its time from it. The times are in UTC: 06:00 to
 * 07:00 is 14:00 to 15:00 in the time zone named beside them.
 */
const EVENT = {
  eventId: '40001',
  startsAt: '2026-03-05T06:00:00.000Z',
  endsAt: '2026-03-05T07:00:00.000Z',
  allDay: false,
  timezone: 'Asia/Shanghai',
  location: '三楼会议室',
  organizerName: '张伟',
};
/**
 * The attendee that the schedule and meeting cards share, as one object in both arrays. The
 * schedule card adds a second attendee with 'needsAction', so it shows an accepted and an open
 * answer side by side: two people, one of them accepted. The meeting card has this one alone. The
 * id '10002' goes with the same name in the mention and in the card options elsewhere, so change
 * them together to keep the examples consistent.
 */
const ACCEPTED = { userId: '10002', userName: '李娜', responseStatus: 'accepted' };

/**
 * The numbers in `description` and `extDesc` are typed by hand, so a change to `CustomMsgType`
 * must be repeated there. `...EVENT` stands before `title` and `attendees`, so the card's own
 * fields win over any of the same name added to EVENT. `remindAt` is a number, not ISO text:
 * `Date.parse` turns the start into 1772690400000 milliseconds. `relateId` stays a string because
 * 1900000000000000001 is above `Number.MAX_SAFE_INTEGER` and would be rounded as a number. The
 * approval id appears both in its field and in the query of `url`, and the two must match.
 */
export const customCardExamples = [
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·审批卡',
    description: '自定义卡片消息（customType=0 审批卡）',
    content: '李娜提交了请假申请',
    extra: {
      customType: CustomMsgType.APPROVAL_CARD,
      title: '请假申请',
      applicant: '李娜',
      applyTime: '2026-03-02 09:30',
      status: 0,
      approvalId: 'AP20260302001',
      url: `${samplePage()}?approvalId=AP20260302001`,
    },
    contentDesc: '卡片简要文本',
    extDesc:
      'customType=0；title/applicant/applyTime 展示卡片，status（0待审批/1通过/2驳回），url 可点击跳转',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·打卡卡',
    description: '自定义卡片消息（customType=1 考勤打卡）',
    content: '今日考勤正常',
    extra: {
      customType: CustomMsgType.CHECKIN_CARD,
      title: '考勤打卡',
      date: '2026-03-02',
      items: [
        { label: '上班', value: '08:56' },
        { label: '下班', value: '18:12' },
        { label: '工时', value: '8.3 小时' },
      ],
      remark: '今日考勤正常',
    },
    contentDesc: '卡片简要文本',
    extDesc: 'customType=1；title/date 展示头部，items 为打卡明细，remark 为备注',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·通知卡',
    description: '自定义卡片消息（customType=2 官方通知）',
    content: '系统维护通知',
    extra: {
      customType: CustomMsgType.OFFICIAL_NOTICE,
      title: '系统维护通知',
      content: '本周六 22:00 至 24:00 进行系统维护，期间消息可能延迟送达。',
      link: { text: '查看详情', url: samplePage('notice-network') },
    },
    contentDesc: '卡片简要文本',
    extDesc: 'customType=2；title/content 展示卡片内容，link 为跳转链接',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·提醒卡',
    description: '自定义卡片消息（customType=3 消息提醒）',
    content: '张伟提醒你查看一条消息',
    extra: {
      customType: CustomMsgType.REMINDER_CARD,
      sourceConversationId: '20001',
      sourceMessageId: 'example-source',
      sourceConversationName: '产品讨论组',
      sourceConversationAvatar: '',
      sourceSenderName: '张伟',
      sourceIsGroup: true,
      sourceContent: '周五前提交季度总结',
      remindAt: Date.parse(EVENT.startsAt),
    },
    contentDesc: '卡片简要文本',
    extDesc:
      'customType=3；source* 字段指向被提醒的源消息，remindAt 为提醒时间，点击卡片可跳转源消息',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·邀请卡',
    description: '自定义卡片消息（customType=4 企业邀请）',
    content: '邀请你加入 澄语科技',
    extra: {
      customType: CustomMsgType.INVITE_CARD,
      title: '企业邀请',
      content: '张伟 邀请你加入 澄语科技',
      link: { text: '查看详情', url: `${samplePage('onboarding')}?token=example` },
    },
    contentDesc: '卡片简要文本',
    extDesc: 'customType=4；title/content 展示卡片内容，link 为跳转链接',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·通话结果',
    description: '自定义卡片消息（customType=5 通话结果）',
    content: '[视频通话]',
    extra: {
      customType: CustomMsgType.CALL_RESULT,
      callType: 'video',
      result: 'completed',
      duration: 125,
    },
    contentDesc: '回退文案，metadata 解析失败时展示',
    extDesc:
      'customType=5；callType（audio/video），result（completed/cancelled/declined/no_answer/busy/offline），duration 通话秒数',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·商品卡',
    description: '自定义卡片消息（customType=6 商品卡片）',
    content: '为你推荐一件商品',
    extra: {
      customType: CustomMsgType.PRODUCT_CARD,
      name: '澄语使用手册',
      price: 93.9,
      image: sampleIcon(),
      relateId: '1900000000000000001',
    },
    contentDesc: '卡片简要文本',
    extDesc:
      'customType=6；name/price/image 渲染商品卡片，relateId 为商品 ID；示例 image 用内联 SVG 占位图保证离线可显示',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·客户邀请',
    description: '自定义卡片消息（customType=7 客户邀请）',
    content: '邀请您成为客户',
    extra: {
      customType: CustomMsgType.CUSTOMER_INVITE_CARD,
      inviterId: '10003',
      inviterNickname: '王芳',
      inviterAvatar: '',
      companyName: '云帆设计',
      orgId: '30001',
    },
    contentDesc: '卡片简要文本',
    extDesc:
      'customType=7；inviterId/inviterNickname/inviterAvatar/companyName/orgId 渲染客户邀请卡片，接收方可同意/拒绝成为客户',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·日程卡',
    description: '自定义卡片消息（customType=8 日程卡片）',
    content: '季度规划',
    extra: {
      customType: CustomMsgType.SCHEDULE_CARD,
      ...EVENT,
      title: '季度规划',
      attendees: [ACCEPTED, { userId: '10003', userName: '王芳', responseStatus: 'needsAction' }],
      content: '确定下个季度的目标和分工。',
    },
    contentDesc: '卡片简要文本（与 extra.title 相同）',
    extDesc:
      'customType=8；title/startsAt/endsAt/allDay/timezone 渲染时间行，organizerName 为组织人，attendees（userName + responseStatus，accepted 带 ✓）渲染参与人与总人数，location 为地点，content 为日程描述；点击卡片按 eventId 打开日程详情',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·会议卡',
    description: '自定义卡片消息（customType=9 会议卡片）',
    content: '产品周会',
    extra: {
      customType: CustomMsgType.MEETING_CARD,
      ...EVENT,
      title: '产品周会',
      attendees: [ACCEPTED],
    },
    contentDesc: '卡片简要文本（与 extra.title 相同）',
    extDesc:
      'customType=9；与日程卡同源，title/startsAt/endsAt/allDay/timezone 渲染时间行，organizerName 为发起人，attendees（accepted 带 ✓）渲染参会人，location 当会议室渲染；点击卡片按 eventId 打开日程详情',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·客服评价卡',
    description: '自定义卡片消息（customType=10 客服满意度评价）',
    content: '请为本次服务评价',
    extra: {
      customType: CustomMsgType.CS_EVALUATE_CARD,
      csSessionId: 202603020001,
      agentName: '小满',
      agentAvatar: '',
    },
    contentDesc: '回退文案，卡片正常渲染时不展示',
    extDesc:
      'customType=10；csSessionId 为用户可评价的客服会话 ID，agentName/agentAvatar 展示接待客服；会话关闭且曾被人工接待时由服务端下发，点星即提交，评分后转只读',
  }),
  example({
    msgType: MsgType.CUSTOM,
    label: '自定义·个人名片',
    description: '自定义卡片消息（customType=11 推荐好友）',
    content: '刘洋',
    extra: {
      customType: CustomMsgType.PERSONAL_CARD,
      userId: '10004',
      username: '13800000004',
      nickname: '刘洋',
      avatar: '',
      account: 'liuyang',
      fromUserId: EXAMPLE_SENDER,
    },
    contentDesc: '被推荐人的昵称，服务端据此生成会话摘要：[个人名片] 加昵称',
    extDesc:
      'customType=11；userId/username/nickname/avatar/account 为被推荐人资料，fromUserId 为推荐人；卡片按普通消息布局（带头像、左右对齐）渲染，点击打开被推荐人资料页',
  }),
];
