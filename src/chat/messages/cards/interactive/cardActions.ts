/** Tells the server what was done on a card, and shows the card that it answers with. */
import { explain } from '../../../../core/errors';
import { logWarn } from '../../../../core/log';
import type { MessageExtra } from '../../../../core/messages/kinds';
import { asFields, asNumber } from '../../../../core/read';
import { showToast } from '../../../../ui';
import { messageApi } from '../../../controller/messageApi';
import type { DisplayMessage } from '../../../displayMessage';
import type { CardAction } from './model';

type UpdateMessage = (id: string, change: { content: string; extra?: MessageExtra }) => unknown;

let postCount = 0;
/** For each message, the number of the post whose card it shows. */
const shownPosts = new Map<string, number>();

/** Never rejects. Posts don't wait for each other, so their replies may come in any order. */
export async function postCardAction(
  { id, serverId = '', extra }: DisplayMessage,
  action: CardAction,
  update: UpdateMessage,
): Promise<void> {
  if (!/^\d+$/.test(serverId)) return;
  const post = ++postCount;
  try {
    const { card, cardVersion } = asFields(
      await messageApi.cardAction({
        messageId: serverId,
        ...action,
        cardVersion: extra?.cardVersion || undefined,
        clientActionId: `mobile-${Date.now()}-${Math.random().toString(36).slice(2, 8)}`,
      }),
    );
    if (typeof card !== 'string' || card === '' || post < (shownPosts.get(id) ?? 0)) return;
    shownPosts.set(id, post);
    const version = asNumber(cardVersion);
    update(id, { content: card, extra: version ? { cardVersion: version } : undefined });
  } catch (error) {
    logWarn('[card action] failed', error);
    showToast(explain(error, '操作失败，请重试'));
  }
}
