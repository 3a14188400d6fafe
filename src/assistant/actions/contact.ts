import { saveRemark, saveStar } from '../../contacts/friendship';
import { asNumber, asOneOf } from '../../core/read';
import type { Friend } from '../../im/people/friendStore';
import { nameOf } from '../../people/person';
import type { AssistantAction, AssistantActionResult } from './action';
import { copyContent, createLocalReminder, type Operation, type Operations } from './effects';
import { needed, stringParam } from './params';

const onContact =
  (run: (action: AssistantAction, contact: Friend) => Promise<AssistantActionResult>): Operation =>
  (action, { contextData }) =>
    run(action, needed(contextData.contact, '请先打开要操作的联系人'));

const copy = onContact(action => copyContent(action, '已复制内容', 'summary', 'message'));

export const contactOperations: Operations = {
  'contact.summarize_interactions': copy,
  'contact.suggest_follow_up': copy,
  'contact.draft_message': copy,
  'contact.find_shared_context': copy,

  'contact.update_remark': onContact(async ({ params }, { userId }) => {
    const remark = needed(stringParam(params.remark || params.value), 'AI 没有给出备注内容');
    await saveRemark(userId, remark);
    return { summary: '已修改联系人备注', detail: remark };
  }),

  'contact.update_tags': onContact(async ({ params }, { userId }) => {
    const given = params.starMark ?? params.favorite;
    const mark = typeof given === 'boolean' ? Number(given) : asOneOf(asNumber(given), [0, 1]);
    const hasStar = needed(mark, 'AI 没有给出有效的星标设置') === 1;
    await saveStar(userId, hasStar);
    return { summary: hasStar ? '已设为星标朋友' : '已取消星标' };
  }),

  'contact.create_reminder': onContact((action, contact) =>
    createLocalReminder(action, {
      conversationId: contact.userId,
      conversationName: nameOf(contact),
      isGroup: false,
      senderName: nameOf(contact),
    }),
  ),
};
