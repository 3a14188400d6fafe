/** What each person has kept. Nobody sees, changes or deletes another's. */
import { parseOrNothing } from '../../src/core/json';
import { withEmojiCharacters } from '../../src/core/messages/content';
import { asFields, asTextList } from '../../src/core/read';
import { MESSAGE } from '../bounds';
import type { Context } from '../context';
import { collection } from '../records/collection';
import { Refusal } from '../replies';

export interface Favorite {
  id: string;
  userId: string;
  sourceType: string;
  /** Digits, any number of them. */
  sourceId: string;
  contentType: string;
  /** JSON text as a rule; the service keeps whatever a phone gives it. */
  content: string;
  remark: string;
  tags: string[];
  createdAt: number;
}

export interface Note {
  title: string;
  content: string;
  tags: string[];
}

type NewFavorite = Omit<Favorite, 'id' | 'createdAt'>;

export function createFavorites({ database, nextId, now }: Context) {
  const records = collection<Favorite>(database, 'favorites', {
    largest: 2 * MESSAGE.text,
    owner: 'userId',
  });
  const of = (userId: string) => records.of(userId).reverse();

  return {
    /** The newest first. */
    of,
    save: records.put,
    remove: records.remove,

    require(userId: string, id: string): Favorite {
      const favorite = records.get(id);
      if (favorite?.userId !== userId) throw new Refusal('000404', '收藏不存在');
      return favorite;
    },

    add(favorite: NewFavorite): Favorite {
      const isSame = ({ sourceType, sourceId }: Favorite) =>
        sourceType === favorite.sourceType && sourceId === favorite.sourceId;
      if (of(favorite.userId).some(isSame)) throw new Refusal('FAVORITE_EXISTS', '该内容已收藏');
      return records.put({ ...favorite, id: nextId(), createdAt: now() });
    },

    /** Without an id it is a new one. A note has the id of its favourite. */
    writeNote(userId: string, note: Note, id = nextId()): Favorite {
      return records.put({
        id,
        userId,
        sourceType: 'note',
        sourceId: id,
        contentType: 'note',
        content: JSON.stringify({ noteId: id, ...note }),
        remark: '',
        tags: note.tags,
        createdAt: records.get(id)?.createdAt ?? now(),
      });
    },
  };
}

/** By the words that a person reads in it, never by the JSON around them. */
export function mentions(favorite: Favorite, keyword: string): boolean {
  const parsed = parseOrNothing(favorite.content);
  const { text, title, content, url, raw, extra, ctx } = asFields(parsed);
  const words = asTextList([
    ...[text, title, content, url, asFields(ctx).displayName, asFields(extra).voiceText],
    favorite.contentType === 'location' && raw,
    parsed === undefined && favorite.content,
    favorite.remark,
    ...favorite.tags,
  ]);
  const wanted = keyword.toLowerCase();
  return words.some(word => withEmojiCharacters(word).toLowerCase().includes(wanted));
}
