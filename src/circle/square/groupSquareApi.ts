/** Finding public groups, and putting one's own among them. Joining is a command of the connection. */
import { http, oneOrNone } from '../../auth/http/http';
import { RefusedError } from '../../core/errors';
import type { PageRequest } from '../../core/query/pagedQuery';
import { asFields, asList } from '../../core/read';
import { applyPage } from '../../im/groups/joinApplications';
import {
  type JoinMode,
  type Question,
  readDetail,
  readGroup,
  readQuizQuestion,
  readQuizResult,
  readSettings,
} from './records';

export const PAGE_SIZE = 10;

export interface Filter {
  sort: 'recommend' | 'latest' | 'hot' | 'search';
  joinMode?: JoinMode;
  keyword?: string;
}

interface Without {
  excludeIds?: readonly string[];
}

export interface QuizRequest extends Without {
  /** Left out, the server picks a group. */
  groupId?: string;
  index: number;
  skipGroupId?: string;
}

export interface Offer {
  groupId: string;
  joinMode: JoinMode;
  intro: string;
  questions: Question[];
}

export const groupSquareApi = {
  async list(request: Filter & Without & Partial<PageRequest>) {
    const page = await get('list', { pageNo: 1, pageSize: PAGE_SIZE, ...request });
    return { data: asList(asFields(page).data).map(readGroup) };
  },
  match: async (request: Pick<Filter, 'joinMode'> & Without = {}) =>
    oneOrNone(await get('match', request), readGroup),
  detail: async (groupId: string) =>
    oneOrNone(await get('detail', { groupId }), readDetail) ?? refuse('群详情加载失败'),

  /** Null when no question is left for today. */
  quiz: async (request: QuizRequest) => oneOrNone(await get('quiz', request), readQuizQuestion),
  quizSubmit: async (body: { groupId: string; answers: Record<string, string> }) =>
    readQuizResult(await http.post('/groupSquare/quizSubmit', body)),

  mine: async (groupId: string) =>
    oneOrNone(await get('mine', { groupId }), readSettings) ?? refuse('配置加载失败'),
  open: (offer: Offer) => http.post('/groupSquare/open', offer),
  close: (body: { groupId: string }) => http.post('/groupSquare/close', body),
  myGroups: () => http.get('/groupSquare/myGroups'),
  applyPage,
  applyHandle: (body: { groupId: string; applicant: string; agree: boolean }) =>
    http.post('/groupSquare/applyHandle', body),
};

const get = <Params extends object>(name: string, { excludeIds, ...params }: Params & Without) =>
  http.get(`/groupSquare/${name}`, {
    params: { ...params, excludeIds: excludeIds?.join() || undefined },
  });

function refuse(words: string): never {
  throw new RefusedError(words);
}
