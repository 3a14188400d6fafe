import { articleApi } from './articleApi';
import { http } from './http/http';

test('an article that can not be read is left out', async () => {
  const data = [
    { id: 1, title: null },
    { id: 2, title: {} },
    null,
    { id: 3, title: '如何添加好友' },
  ];
  jest.spyOn(http, 'post').mockResolvedValue({ data });
  const page = await articleApi.getArticlePageByCatalog({ search: 'HELP' });
  expect(page.data.map(({ title }) => title)).toEqual(['如何添加好友']);
});
