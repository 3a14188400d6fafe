/** Reminders wait on the phone. When one is due, it asks for the card that the message assistant sends. */
import { CustomMsgType, MsgTypeCode } from '../../src/core/messages/kinds';
import { asInteger, asText, asTexts } from '../../src/core/read';
import { LATEST_TIME } from '../../src/core/time/beijingTime';
import { MESSAGE } from '../bounds';
import type { Context } from '../context';
import type { Feature } from '../feature';
import { collection } from '../records/collection';
import { bodyOf, Refusal, success } from '../replies';

export function reminders({ database, changes, im }: Context): Feature {
  /** By user and key: a phone that got no answer asks again. */
  const sent = collection<{ id: string; messageId: string }>(database, 'reminders');
  return {
    api(api) {
      api.post('/reminders/send', async request => {
        const body = await bodyOf(request, MESSAGE);
        const key = asText(body.reminderKey);
        const remindAt = asInteger(body.remindAt, 1, LATEST_TIME);
        const source = asTexts(
          body,
          'sourceMessageId',
          'sourceConversationId',
          'sourceConversationName',
          'sourceContent',
        );
        if (!key || !remindAt || !source.sourceMessageId || !source.sourceConversationId) {
          throw new Refusal('000400', '提醒内容不完整');
        }
        const userId = request.var.account.id;
        const id = `${userId} ${key}`;
        const post = () =>
          im.post({
            from: 'bot_message',
            to: { friendId: userId },
            kind: MsgTypeCode.custom,
            content: `[消息提醒] ${source.sourceContent}`,
            ext: {
              customType: CustomMsgType.REMINDER_CARD,
              ...source,
              sourceConversationAvatar: asText(body.sourceConversationAvatar),
              sourceSenderName: asText(body.sourceSenderName),
              sourceIsGroup: body.sourceIsGroup === true,
              remindAt,
            },
          });
        const { messageId } =
          sent.get(id) ?? changes.run(() => sent.put({ id, messageId: post() }));
        return success({ messageId });
      });
    },
  };
}
