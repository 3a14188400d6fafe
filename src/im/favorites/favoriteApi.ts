/** Favourites live on the main server: messages, web pages and notes. */
import { http } from '../../auth/http/http';
import { path } from '../../core/path';
import { asFields, asList, asNumber, asTextList, asTexts } from '../../core/read';

/** `content` is JSON text, in the form that the `contentType` has. */
export type FavoriteRecord = ReturnType<typeof readRecord>;

export interface NewFavorite {
  sourceType: 'message' | 'web';
  /** As text when it has more digits than a number holds. */
  sourceId: number | string;
  contentType: string;
  content: string;
}

export interface FavoriteNote {
  title: string;
  /** Markdown. */
  content: string;
  tags: readonly string[];
}

export interface FavoriteLabels {
  remark?: string;
  tags?: readonly string[];
}

export const favoriteApi = {
  async addFavorite(favorite: NewFavorite): Promise<void> {
    await http.post('/favorite/add', { ...favorite, remark: '', tags: [] });
  },

  async deleteFavorite(favoriteId: string): Promise<void> {
    await http.delete(path`/favorite/${favoriteId}`);
  },

  async batchDeleteFavorite(favoriteIds: readonly string[]): Promise<void> {
    await http.post('/favorite/deleteBatch', { favoriteIds });
  },

  async updateFavorite(favoriteId: string, changed: FavoriteLabels): Promise<void> {
    await http.put(path`/favorite/${favoriteId}`, changed);
  },

  async getFavoriteList(params: { pageNo: number; pageSize: number; type?: string }) {
    const page = asFields(await http.get('/favorite/list', { params }));
    return { data: flattenGroups(page.data), total: asNumber(page.total) ?? 0 };
  },

  /** In the server's order, which is by type. */
  searchFavorites: async (params: { keyword: string }): Promise<FavoriteRecord[]> =>
    flattenGroups(asFields(await http.get('/favorite/search', { params })).data),

  async createNote(note: FavoriteNote): Promise<void> {
    await http.post('/favorite/note/create', { ...note, isPublic: false });
  },

  /** By the `noteId` in the favourite's content. */
  getNoteDetail: async (noteId: string) => readNote(await http.get(notePath(noteId))),

  async updateNote(favoriteId: string, note: FavoriteNote): Promise<void> {
    await http.put(notePath(favoriteId), { ...note, isPublic: false });
  },

  async deleteNote(favoriteId: string): Promise<void> {
    await http.delete(notePath(favoriteId));
  },
};

export function readNote(value: unknown): FavoriteNote {
  const { title, content } = asTexts(value, 'title', 'content');
  return { title: title || '笔记', content, tags: asTextList(asFields(value).tags) };
}

const notePath = (id: string) => path`/favorite/note/${id}`;

const flattenGroups = (groups: unknown) =>
  asList(groups).flatMap(group => asList(asFields(group).items).map(readRecord));

const readRecord = (value: unknown) =>
  asTexts(value, 'favoriteId', 'contentType', 'content', 'createTime', 'sourceId');
