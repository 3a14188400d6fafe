import { ownUserId } from '../../auth/ownUser';
import { generateCombineId } from '../../core/ids';
import { MsgTypeCode } from '../../core/messages/kinds';
import { beijingTime } from '../../core/time/beijingTime';
import { messageDAO } from '../../storage';
import type { FilterType, SearchScope } from '../categories';
import { type HitPage, within } from '../findHits';
import { type MessageHit, messageHits } from '../hits';

export interface ConversationRequest {
  scope: SearchScope;
  by: FilterType | 'keyword';
  /** The keyword, or the date: "2024-01" is a month, "2024-01-15 09" an hour. */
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

async function read({ scope, by, text }: ConversationRequest, page: number, size: number) {
  const { sessionId, isGroup } = scope;
  const id = isGroup ? sessionId : generateCombineId(ownUserId(), sessionId);
  const byKeyword = isGroup ? messageDAO.searchByKeywordGroup : messageDAO.searchByKeyword;
  const byType = isGroup ? messageDAO.searchByTypeGroup : messageDAO.searchByType;
  switch (by) {
    case 'keyword':
      return byKeyword(id, text, page, size);
    case 'date': {
      const span = spanOf(text);
      const options = { ...within(scope), ...span, sort: 'time_asc' } as const;
      return span ? messageDAO.searchMessagesGlobal('', options, page, size) : [];
    }
    case 'media':
      return byType(id, [MsgTypeCode.image, MsgTypeCode.video], page, size);
    case 'file':
      return byType(id, [MsgTypeCode.file], page, size);
    case 'link':
      return messageDAO.searchMessagesGlobal('', { ...within(scope), links: true }, page, size);
  }
}

const DATE = /^(\d{4})(?:-(\d\d?)(?:-(\d\d?)(?: (\d\d?)(?::(\d\d))?)?)?)?$/;

/** Of the device's clock, as messages are dated. Undefined for what is no date. */
function spanOf(text: string): { dateStart: string; dateEnd: string } | undefined {
  const given = DATE.exec(text)?.slice(1).filter(Boolean).map(Number) ?? [];
  const [, month = 1, day = 1, hour = 0, minute = 0] = given;
  const start = timeOf(given);
  const isDate = start.getMonth() + 1 === month && start.getDate() === day;
  if (!isDate || hour > 23 || minute > 59) return undefined;
  const end = timeOf([...given.slice(0, -1), (given.at(-1) ?? 0) + 1]);
  return { dateStart: beijingTime(start.getTime()), dateEnd: beijingTime(end.getTime() - 1) };
}

const timeOf = ([year = Number.NaN, month = 1, day = 1, hour = 0, minute = 0]: number[]) =>
  new Date(year, month - 1, day, hour, minute);
