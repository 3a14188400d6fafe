import { ownUserId } from '../../auth/ownUser';
import { generateCombineId } from '../../core/ids';
import { MsgTypeCode } from '../../core/messages/kinds';
import { messageDAO } from '../../storage';
import type { FilterType, SearchScope } from '../categories';
import { type HitPage, within } from '../findHits';
import { type MessageHit, messageHits } from '../hits';

export interface ConversationRequest {
  scope: SearchScope;
  by: FilterType | 'keyword';
  /** The keyword, or how the send time begins: "2024-01" is a month. */
  text: string;
}

export async function findInConversation(
  request: ConversationRequest,
  page: number,
): Promise<HitPage<MessageHit>> {
  const size = request.by === 'keyword' ? 20 : 50;
  const rows = await read(request, page, size);
  const data = await messageHits(rows, request.by === 'file' ? 'file' : 'message', request.scope);
  return { data, hasMore: rows.length === size };
}

function read({ scope, by, text }: ConversationRequest, page: number, size: number) {
  const { sessionId, isGroup } = scope;
  const id = isGroup ? sessionId : generateCombineId(ownUserId(), sessionId);
  const byKeyword = isGroup ? messageDAO.searchByKeywordGroup : messageDAO.searchByKeyword;
  const byDate = isGroup ? messageDAO.searchByDateRangeGroup : messageDAO.searchByDateRange;
  const byType = isGroup ? messageDAO.searchByTypeGroup : messageDAO.searchByType;
  switch (by) {
    case 'keyword':
      return byKeyword(id, text, page, size);
    case 'date':
      return byDate(id, text, page, size);
    case 'media':
      return byType(id, [MsgTypeCode.image, MsgTypeCode.video], page, size);
    case 'file':
      return byType(id, [MsgTypeCode.file], page, size);
    case 'link':
      return messageDAO.searchMessagesGlobal('', { ...within(scope), links: true }, page, size);
  }
}
