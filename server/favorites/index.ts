/** Favourites and notes. */

import { parseOrNothing } from '../../src/core/json';
import { asText, asTextList, asTexts, type Fields } from '../../src/core/read';
import { beijingTime } from '../../src/core/time/beijingTime';
import { MESSAGE } from '../bounds';
import type { Context } from '../context';
import type { Feature } from '../feature';
import { pageOf, readCount } from '../records/paging';
import { bodyOf, Refusal, success } from '../replies';
import { createFavorites, type Favorite, mentions, type Note } from './favorites';
import { seedFavorites } from './seed';

const TYPE_NAMES = new Map([
  ['text', '文本'],
  ['emoji', '表情'],
  ['image', '图片'],
  ['video', '视频'],
  ['file', '文件'],
  ['link', '链接'],
  ['voice', '语音'],
  ['location', '位置'],
  ['note', '笔记'],
  ['miniprogram', '小程序'],
]);

export function favorites(context: Context): Feature {
  const kept = createFavorites(context);

  function requireNote(userId: string, id: string): Favorite {
    const favorite = kept.require(userId, id);
    if (favorite.contentType !== 'note') throw new Refusal('000404', '笔记不存在');
    return favorite;
  }

  return {
    seed({ people, hasHistory }) {
      if (hasHistory) seedFavorites(context, people);
    },

    api(api) {
      api.post('/favorite/add', async request => {
        const body = await bodyOf(request, MESSAGE);
        const given = asTexts(body, 'sourceType', 'sourceId', 'contentType', 'content');
        if (Object.values(given).includes('')) throw new Refusal('000400', '收藏内容不完整');
        const userId = request.var.account.id;
        const { id } = kept.add({ userId, remark: '', tags: [], ...given, ...readLabels(body) });
        return success({ favoriteId: BigInt(id) });
      });

      api.get('/favorite/list', request => {
        const query = request.req.query();
        const all = kept.of(request.var.account.id);
        const wanted = all.filter(({ contentType }) => !query.type || contentType === query.type);
        const { data, total } = pageOf(wanted, query);
        return success({
          data: [{ items: data.map(show) }],
          pageNo: readCount(query.pageNo, 1, Number.MAX_SAFE_INTEGER),
          pageSize: readCount(query.pageSize, 20, 500),
          total,
        });
      });

      api.get('/favorite/search', request => {
        const keyword = request.req.query('keyword')?.trim() ?? '';
        const found = kept.of(request.var.account.id).filter(one => mentions(one, keyword));
        const data = [...new Set(found.map(({ contentType }) => contentType))].map(type => ({
          type,
          typeName: TYPE_NAMES.get(type),
          items: found.filter(({ contentType }) => contentType === type).map(show),
        }));
        return success({ data });
      });

      api.post('/favorite/deleteBatch', async request => {
        const ids = asTextList((await bodyOf(request)).favoriteIds);
        for (const id of ids) kept.require(request.var.account.id, id);
        context.changes.run(() => ids.map(kept.remove));
        return success();
      });

      api.put('/favorite/:id', async request => {
        const labels = readLabels(await bodyOf(request));
        kept.save({ ...kept.require(request.var.account.id, request.req.param('id')), ...labels });
        return success();
      });

      api.delete('/favorite/:id', request => {
        kept.remove(kept.require(request.var.account.id, request.req.param('id')).id);
        return success();
      });

      api.post('/favorite/note/create', async request => {
        const note = readNote(await bodyOf(request, MESSAGE));
        const { id } = kept.writeNote(request.var.account.id, note);
        return success({ favoriteId: BigInt(id) });
      });

      api.get('/favorite/note/:id', request =>
        success(
          parseOrNothing(requireNote(request.var.account.id, request.req.param('id')).content),
        ),
      );

      api.put('/favorite/note/:id', async request => {
        const note = readNote(await bodyOf(request, MESSAGE));
        const { id, userId } = requireNote(request.var.account.id, request.req.param('id'));
        kept.writeNote(userId, note, id);
        return success();
      });

      api.delete('/favorite/note/:id', request => {
        kept.remove(requireNote(request.var.account.id, request.req.param('id')).id);
        return success();
      });
    },
  };
}

const show = ({ id, userId: _, createdAt, ...favorite }: Favorite) => ({
  ...favorite,
  favoriteId: BigInt(id),
  createTime: beijingTime(createdAt),
});

/** Those that the body has. */
const readLabels = ({ remark, tags }: Fields) => ({
  ...(remark !== undefined && { remark: asText(remark) ?? '' }),
  ...(tags !== undefined && { tags: asTextList(tags) }),
});

function readNote(body: Fields): Note {
  const { title, content } = asTexts(body, 'title', 'content');
  if (!title.trim()) throw new Refusal('000400', '笔记标题不能为空');
  return { title: title.trim(), content, tags: asTextList(body.tags) };
}
