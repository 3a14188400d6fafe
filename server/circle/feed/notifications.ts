/** What people are told of likes, comments and answers. */
import { shared } from '../../feature';
import { friendshipsOf } from '../../friends/friendships';
import { SCHEMA } from './schema';

interface News {
  type: 'LIKE' | 'COMMENT' | 'REPLY';
  actor: string;
  postId: string;
  commentId?: string;
}

/**
 * The statements are prepared once here and used by each method below, so the tables have to exist
 * first: `prepare` fails on an unknown table.
 */
export const notificationsOf = shared(context => {
  const { database, nextId, now } = context;
  database.exec(SCHEMA);
  const insert = database.prepare(
    'INSERT INTO circle_notification VALUES (?, ?, ?, ?, ?, ?, ?, 0)',
  );
  const older = database.prepare(
    'SELECT * FROM circle_notification WHERE user_id = ? AND id < ? ORDER BY id DESC',
  );
  const unread = database.prepare(
    'SELECT post_id FROM circle_notification WHERE user_id = ? AND is_read = 0',
  );
  const readAll = database.prepare('UPDATE circle_notification SET is_read = 1 WHERE user_id = ?');
  const removeLike = database.prepare(
    `DELETE FROM circle_notification WHERE type = 'LIKE' AND post_id = ? AND actor = ?`,
  );
  // One comment can have told two people, the one it answers and the author of the post; both rows
  // carry its id and go together.
  const removeComment = database.prepare('DELETE FROM circle_notification WHERE comment_id = ?');

  return {
    add(userId: string, { type, actor, postId, commentId }: News): void {
      // Nobody is told of their own doings. For an actor whom the recipient has blocked no row is
      // written at all, so lifting the block later brings nothing back.
      if (userId === actor || friendshipsOf(context).hasBlocked(userId, actor)) return;
      // The values follow the order of the table's columns; the literal 0 at the end of the
      // statement is `is_read`.
      insert.run(nextId(), userId, type, actor, postId, commentId ?? null, now());
    },

    /** The newest first. */
    of: (userId: string, before: string) =>
      older.iterate(userId, before).map(row => ({
        id: String(row.id),
        type: String(row.type),
        actor: String(row.actor),
        postId: String(row.post_id),
        createdAt: Number(row.created_at),
      })),

    /** For each unread one, the post that it is about. */
    unreadPostIds: (userId: string) => unread.all(userId).map(row => String(row.post_id)),
    // Marks every row of the person, including those whose posts they can no longer see.
    readAll: (userId: string) => void readAll.run(userId),
    withdrawLike: (postId: string, actor: string) => void removeLike.run(postId, actor),
    withdrawComment: (commentId: string) => void removeComment.run(commentId),
  };
});
