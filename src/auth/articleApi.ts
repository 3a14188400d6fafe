/** Articles of the service: agreements and help pages. */
import { queryOptions } from '@tanstack/react-query';
import { asFields, asList, asTexts } from '../core/read';
import { http } from './http/http';

export interface Article {
  title: string;
  /** HTML. */
  content: string;
}

export const articleApi = {
  /** `skipAuth` for what is read before sign-in. */
  getArticle: (id: string | number, { skipAuth = false } = {}) =>
    http.get<Article>('/article/getArticle', { params: { id }, skipAuth }),

  /** The article that is in force under a code. */
  getEffectArticle: (code: string) => http.get('/article/getEffectArticle', { params: { code } }),

  getArticlePageByCatalog: async ({
    pageNo,
    pageSize,
    search,
    title,
  }: {
    pageNo?: number;
    pageSize?: number;
    search: string;
    title?: string;
  }) => {
    const request = { pageNo: pageNo || 1, pageSize: pageSize || 10, search, title };
    const { data } = asFields(await http.post('/article/getArticlePageByCatalog', request));
    const articles = asList(data).map(article => asTexts(article, 'id', 'title'));
    return { data: articles.filter(({ id, title }) => id && title) };
  },
};

export const articleQuery = (id: string | number, options?: { skipAuth: boolean }) =>
  queryOptions({
    queryKey: ['article', id],
    queryFn: () => articleApi.getArticle(id, options),
  });
