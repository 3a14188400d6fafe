/** Tells the server what was done on a card, and shows the card that it answers with. */

import { rememberSession } from '../../../../auth/authStore';
import { registerSignOutStep } from '../../../../auth/signOut';
import { oneAtATime } from '../../../../core/async/oneAtATime';
import { explain, RefusedError } from '../../../../core/errors';
import { logWarn } from '../../../../core/log';
import type { MessageExtra } from '../../../../core/messages/kinds';
import { asFields, asNumber } from '../../../../core/read';
import { showToast } from '../../../../ui';
import { messageApi } from '../../../controller/messageApi';
import type { DisplayMessage } from '../../../displayMessage';
import type { CardAction } from './model';

type UpdateMessage = (id: string, change: { content: string; extra?: MessageExtra }) => unknown;

interface Line {
  inTurn: ReturnType<typeof oneAtATime>;
  /** What was typed, ticked or chosen in vain, by its element: it still stands in the card. */
  unheard: Map<string, CardAction>;
}

/** By message. */
const lines = new Map<string, Line>();
registerSignOutStep('卡片', () => lines.clear());

/** These act at once, and what fails is not done later. Everything else fills in a form. */
const ACTS = ['button', 'overflow'];

/**
 * Never rejects. The posts of one card go one after another: a field reports as it is left, and the
 * button that was pressed next must not hand in the form without it, also when that report failed.
 */
export function postCardAction(
  message: DisplayMessage,
  action: CardAction,
  update: UpdateMessage,
): Promise<void> {
  const line = lines.get(message.id) ?? { inTurn: oneAtATime(), unheard: new Map() };
  lines.set(message.id, line);
  const isSameSession = rememberSession();
  return line.inTurn(async () => {
    if (!isSameSession()) return;
    const { unheard } = line;
    const isAct = ACTS.includes(action.tag);
    if (!isAct) unheard.set(action.elementId ?? action.tag, action);
    try {
      for (const [element, entry] of unheard) {
        await post(message, entry, update).catch(error => {
          // Refused again: the person knows why, and the next press may do without it.
          if (error instanceof RefusedError && entry !== action) unheard.delete(element);
          throw error;
        });
        unheard.delete(element);
      }
      if (isAct) await post(message, action, update);
    } catch (error) {
      logWarn('[card action] failed', error);
      showToast(explain(error, '操作失败，请重试'));
    }
  });
}

async function post(
  { id, serverId = '', extra }: DisplayMessage,
  action: CardAction,
  update: UpdateMessage,
): Promise<void> {
  if (!/^\d+$/.test(serverId)) return;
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
}
