/** Tells the server what was done on a card, and shows the card that it answers with. */

import { rememberSession } from '../../../../auth/authStore';
import { oneAtATime } from '../../../../core/async/oneAtATime';
import { explain } from '../../../../core/errors';
import { logWarn } from '../../../../core/log';
import type { MessageExtra } from '../../../../core/messages/kinds';
import { asFields, asNumber } from '../../../../core/read';
import { showToast } from '../../../../ui';
import { messageApi } from '../../../controller/messageApi';
import type { DisplayMessage } from '../../../displayMessage';
import type { CardAction } from './model';

type UpdateMessage = (id: string, change: { content: string; extra?: MessageExtra }) => unknown;

/** By message. */
const lines = new Map<string, ReturnType<typeof oneAtATime>>();

/**
 * Never rejects. The posts of one card go one after another: a field reports as it is left, and the
 * button that was pressed next must not hand in the form without it.
 */
export function postCardAction(
  message: DisplayMessage,
  action: CardAction,
  update: UpdateMessage,
): Promise<void> {
  const inTurn = lines.get(message.id) ?? oneAtATime();
  lines.set(message.id, inTurn);
  const isSameSession = rememberSession();
  return inTurn(async () => {
    if (isSameSession()) await post(message, action, update);
  });
}

async function post(
  { id, serverId = '', extra }: DisplayMessage,
  action: CardAction,
  update: UpdateMessage,
): Promise<void> {
  if (!/^\d+$/.test(serverId)) return;

  try {
    const { card, cardVersion } = asFields(
      await messageApi.cardAction({
        messageId: serverId,
        ...action,
        cardVersion: extra?.cardVersion || undefined,
        clientActionId: `mobile-${Date.now()}-${Math.random().toString(36).slice(2, 8)}`,
      }),
    );
    if (typeof card !== 'string' || card === '') return;

    const version = asNumber(cardVersion);
    update(id, { content: card, extra: version ? { cardVersion: version } : undefined });
  } catch (error) {
    logWarn('[card action] failed', error);
    showToast(explain(error, '操作失败，请重试'));
  }
}
