/** One page of a search of this device's database. No server is asked. */
import { ownUserId } from '../auth/ownUser';
import { generateCombineId } from '../core/ids';
import { MsgTypeCode } from '../core/messages/kinds';
import { asOneOf } from '../core/read';
import { compareNames } from '../people/order';
import { friendDAO, groupDAO, messageDAO } from '../storage';
import {
  CATEGORIES,
  type SearchCategory,
  type SearchFilters,
  type SearchScope,
} from './categories';
import { contactHit, groupHit, type MessageHit, messageHits, type NameHit } from './hits';

export interface SearchRequest {
  /** Trimmed. */
  keyword: string;
  category: SearchCategory;
  filters: SearchFilters;
  scope?: SearchScope;
}

/** Above the hits of one category, where several are shown. */
export interface Heading {
  kind: 'heading';
  id: SearchCategory;
  label: string;
}

export type Hit = NameHit | MessageHit | Heading;

/** A file is found as a message and as a file. */
export const keyOfHit = ({ kind, id }: Hit) => `${kind} ${id}`;

export interface HitPage<Item> {
  data: Item[];
  hasMore: boolean;
}

const PAGE_SIZE = 20;
const IN_SUMMARY = 3;
const SUGGESTED = 5;

export async function findHits(request: SearchRequest, page = 1): Promise<HitPage<Hit>> {
  if (request.category === 'all') {
    const data = await findFirst(IN_SUMMARY, ['contact', 'group', 'message', 'file'], request);
    return { data, hasMore: false };
  }
  const data = await find(request, page, PAGE_SIZE);
  const comesWhole = request.category === 'contact' || request.category === 'group';
  return { data, hasMore: !comesWhole && data.length === PAGE_SIZE };
}

export const findSuggestions = (keyword: string) =>
  findFirst(SUGGESTED, ['contact', 'group'], { keyword });

/** So many of each category, below its heading. */
async function findFirst(
  count: number,
  categories: readonly SearchCategory[],
  { keyword, scope }: Pick<SearchRequest, 'keyword' | 'scope'>,
): Promise<Hit[]> {
  const wanted = CATEGORIES.filter(({ key }) => categories.includes(key));
  const sections = wanted.map(async ({ key: category, label }): Promise<Hit[]> => {
    const hits = await find({ keyword, category, filters: {}, scope }, 1, count);
    if (hits.length === 0) return [];
    return [{ kind: 'heading', id: category, label }, ...hits.slice(0, count)];
  });
  return (await Promise.all(sections)).flat();
}

async function find(request: SearchRequest, page: number, size: number): Promise<Hit[]> {
  const { keyword, category, filters, scope } = request;
  const ordered = (hits: NameHit[]) =>
    filters.sort === 'name_asc' ? hits.sort((a, b) => compareNames(a.name, b.name)) : hits;
  const options = { ...within(scope), sort: asOneOf(filters.sort, ['time_asc', 'size_desc']) };
  switch (category) {
    case 'contact':
      return ordered((await friendDAO.getFriendsByKeyword(ownUserId(), keyword)).map(contactHit));
    case 'group':
      // They come with the largest first.
      return ordered((await groupDAO.searchGroupsByKeyword(keyword)).map(groupHit));
    case 'file': {
      const narrowed = { ...options, docTypes: filters.docTypes };
      const rows = await messageDAO.searchFilesGlobal(keyword, narrowed, page, size);
      return messageHits(rows, 'file', scope);
    }
    default: {
      const types = TYPES_OF[category] ?? filters.msgTypes ?? [];
      const msgTypes = types.flatMap(type => (type === 'link' ? [] : MsgTypeCode[type]));
      const narrowed = { ...options, msgTypes, links: types.includes('link') };
      const rows = await messageDAO.searchMessagesGlobal(keyword, narrowed, page, size);
      return messageHits(rows, 'message', scope);
    }
  }
}

const TYPES_OF: Partial<Record<SearchCategory, SearchFilters['msgTypes']>> = {
  media: ['image', 'video'],
  link: ['link'],
};

/** This account's messages, of one conversation when there is a scope. */
export function within(scope: SearchScope | undefined) {
  const userId = ownUserId();
  if (!scope) return { userId };
  return scope.isGroup
    ? { userId, scopeGroupId: scope.sessionId }
    : { userId, scopeCombineId: generateCombineId(userId, scope.sessionId) };
}
