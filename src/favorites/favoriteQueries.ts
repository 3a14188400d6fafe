/** Reading and changing favourites. What is shown changes only once the server has agreed. */
import { queryOptions } from '@tanstack/react-query';
import { ownUserId } from '../auth/ownUser';
import { RefusedError } from '../core/errors';
import { logAndThrow } from '../core/log';
import { pagedQuery } from '../core/query/pagedQuery';
import { ALWAYS_STALE, queryClient } from '../core/query/queryClient';
import { asText } from '../core/read';
import {
  type FavoriteLabels,
  type FavoriteNote,
  type FavoriteRecord,
  favoriteApi,
  readNote,
} from '../im/favorites/favoriteApi';
import { FAVORITES_KEY, reloadFavorites, useFavoriteStore } from '../im/favorites/favoriteStore';
import { findGroup } from '../im/groups/groupStore';
import { findFriend } from '../im/people/friendStore';
import { nameOf } from '../people/person';
import { type FavoriteItem, isOfUnknownMessage, toFavoriteItem } from './favoriteItem';

export const favoritesQuery = {
  ...pagedQuery([...FAVORITES_KEY, 'list'], async page => {
    const step = page.pageNo === 1 ? 'fetchFavorites' : 'loadMore';
    const { data, total } = await favoriteApi
      .getFavoriteList(page)
      .catch(logAndThrow(`[favoriteStore] ${step} failed`));
    return { data: data.map(arrived), total };
  }),
  ...ALWAYS_STALE,
};

const SEARCHES = [...FAVORITES_KEY, 'search'];

export const favoriteSearchQuery = (keyword: string) =>
  queryOptions({
    queryKey: [...SEARCHES, keyword],
    queryFn: () =>
      favoriteApi
        .searchFavorites({ keyword })
        .then(found => found.map(arrived), logAndThrow('[favoriteStore] searchFavorites failed')),
    enabled: keyword !== '',
    ...ALWAYS_STALE,
  });

/** The server's note; what the favourite holds of it when the server can't be asked. */
export async function fetchNoteDetail({ fields }: FavoriteItem): Promise<FavoriteNote> {
  const noteId = asText(fields.noteId);
  const stored = readNote(fields);
  return noteId ? favoriteApi.getNoteDetail(noteId).catch(() => stored) : stored;
}

export async function createNote(note: FavoriteNote): Promise<void> {
  await favoriteApi.createNote(note).catch(logAndThrow('[NoteDialog] save failed'));
  reloadFavorites();
}

/** `source` is the copy that was edited: the server asks for no version, so an old one is refused here. */
export async function updateNoteItem(
  { favoriteId, fields }: FavoriteItem,
  note: FavoriteNote,
  source: FavoriteNote,
): Promise<void> {
  const noteId = asText(fields.noteId);
  const newest = noteId ? await favoriteApi.getNoteDetail(noteId) : source;
  if (JSON.stringify(newest) !== JSON.stringify(source)) {
    throw new RefusedError('笔记已被修改，请查看最新内容后再试');
  }
  await favoriteApi.updateNote(favoriteId, note).catch(logAndThrow('[NoteEdit] 保存失败'));
  reloadFavorites();
}

export async function updateFavoriteItem(
  favoriteId: string,
  labels: FavoriteLabels,
): Promise<void> {
  await favoriteApi.updateFavorite(favoriteId, labels);
  reloadFavorites();
}

/** Also a note. */
export async function deleteFavoriteItem(item: FavoriteItem): Promise<void> {
  const { favoriteId, contentType, sourceId } = item;
  if (contentType === 'note') await favoriteApi.deleteNote(favoriteId);
  else await favoriteApi.deleteFavorite(favoriteId);
  // Then any mark may be the one that has to go.
  const isUnknown = isOfUnknownMessage(item);
  useFavoriteStore.getState().unmark(source => isUnknown || source === Number(sourceId));

  const without = (items: FavoriteItem[]) => items.filter(one => one.favoriteId !== favoriteId);
  queryClient.setQueriesData<FavoriteItem[]>(
    { queryKey: SEARCHES },
    found => found && without(found),
  );
  queryClient.setQueryData(
    favoritesQuery.queryKey,
    list =>
      list && {
        ...list,
        pages: list.pages.map(page => ({
          data: without(page.data),
          total: Math.max(0, page.total - 1),
        })),
      },
  );
  // The server's pages have moved up by one: the next would leave a favourite out.
  reloadFavorites();
}

const arrived = (record: FavoriteRecord) =>
  toFavoriteItem(record, {
    ownId: ownUserId(),
    groupName: groupId => findGroup(groupId)?.groupName,
    friendName(id) {
      const friend = findFriend(id);
      return friend && nameOf(friend);
    },
  });
