import { http } from '../../auth/http/http';
import { asFields, asText } from '../../core/read';
import type { MessageReminder } from '../../storage/messages/reminderDAO';

export const reminderApi = {
  /** Has the message assistant send the user the reminder's card. Gives that message's id. */
  async send(reminder: MessageReminder): Promise<string> {
    const reply = await http.post('/reminders/send', {
      reminderKey: reminder.reminderKey,
      sourceMessageId: reminder.messageId,
      sourceConversationId: reminder.conversationId,
      sourceConversationName: reminder.conversationName,
      sourceConversationAvatar: reminder.conversationAvatar,
      sourceSenderName: reminder.senderName,
      sourceIsGroup: reminder.isGroup,
      sourceContent: reminder.content,
      remindAt: reminder.remindAt,
    });
    const messageId = asText(asFields(reply).messageId);
    if (!messageId) throw new Error('提醒消息发送失败');
    return messageId;
  },
};
