/** The conversation list, and what a user decides about a conversation on any phone. */

import { asNumber, asText } from '../../../src/core/read';
import { TypeuEnum } from '../../../src/im/connection/protocol';
import type { Place } from '../../context';
import { exactId } from '../../people/people';
import { readCount } from '../../records/paging';
import { toJson } from '../../replies';
import { answer, type Command, type Handlers, type Once } from '../connection/commands';
import type { Delivery } from '../connection/delivery';
import { type Conversations, readPlace, readSequence } from './conversations';

const LONGEST_PAGE = 100;

export function conversationHandlers(
  conversations: Conversations,
  delivery: Delivery,
  once: Once,
): Handlers {
  function sendPage(command: Command): void {
    const { fields, userId } = command;
    const pageNo = readCount(fields.pageNo, 1, Number.MAX_SAFE_INTEGER);
    const pageSize = readCount(fields.pageSize, 10, LONGEST_PAGE);
    const afterSeq = readSequence(fields.msgSeq);
    const { records, total } = conversations.page({ userId, afterSeq, pageNo, pageSize });
    const data = records.map(record => ({
      ...record,
      userId: exactId(record.userId),
      friendId: record.friendId && exactId(record.friendId),
    }));
    answer(command, TypeuEnum.SESSION_PAGE, toJson({ value: { data, pageNo, pageSize, total } }));
  }

  /**
   * Phones repeat these until they are acknowledged. A repetition must not undo what another phone
   * decided since.
   */
  const decide = (apply: (command: Command, place: Place) => void) => (command: Command) => {
    const { userId, fields, typeu, login } = command;
    const operationId = asText(fields.operationId);
    if (!operationId || once.first(`${userId} ${operationId}`)) {
      apply(command, readPlace(fields));
      delivery.push([userId], typeu, '{}', { except: login });
    }
    if (operationId) {
      answer(command, TypeuEnum.SYNC_COMMAND_ACK, JSON.stringify({ operationId }));
    }
  };

  return {
    [TypeuEnum.SESSION_PAGE]: sendPage,
    [TypeuEnum.SESSION_READ_SYNC]: decide(({ userId, fields }, place) =>
      conversations.read(userId, place, readSequence(fields.readMsgSeq)),
    ),
    [TypeuEnum.SESSION_PREF_SYNC]: decide(({ userId, fields }, place) =>
      conversations.prefer(userId, place, {
        top: asNumber(fields.top),
        mute: asNumber(fields.mute),
      }),
    ),
    [TypeuEnum.SESSION_DELETE_SYNC]: decide(({ userId }, place) =>
      conversations.hide(userId, place),
    ),
  };
}
