/** Posts with their likes and comments. Every way to a post asks who wants to see it. */
import type { CircleVisibility } from '../../../src/im/circle/records';
import { shared } from '../../feature';
import { friendshipsOf } from '../../friends/friendships';
import { Refusal } from '../../replies';
import { notificationsOf } from './notifications';
import { SCHEMA } from './schema';

/**
 * Stored whole as JSON in the `post` column. The columns `id` and `author` repeat two of its
 * fields for lookup and order, so a change to either has to reach both places.
 */
export interface Post {
  id: string;
  author: string;
  createdAt: number;
  content: string;
  media: { type: 'image' | 'video'; url: string; duration?: number }[];
  visibility: CircleVisibility;
  /** Those who are selected, or excluded. */
  named: string[];
}

export interface Comment {
  id: string;
  userId: string;
  answeredUser?: string;
  /** Missing once it is deleted. */
  content?: string;
}

export const postsOf = shared(context => {
  const { database, nextId } = context;
  database.exec(SCHEMA);
  const friendships = friendshipsOf(context);
  const notifications = notificationsOf(context);
  const one = database.prepare('SELECT post FROM circle_post WHERE id = ?');
  // The authors arrive as one JSON array, so a single prepared statement serves any number of
  // them. An empty array matches no post.
  const older = database.prepare(
    `SELECT post FROM circle_post
     WHERE id < ? AND author IN (SELECT value FROM json_each(?)) ORDER BY id DESC`,
  );
  const ofAuthor = database.prepare('SELECT post FROM circle_post WHERE author = ?');
  const insertPost = database.prepare('INSERT INTO circle_post VALUES (?, ?, ?)');
  // Each statement takes the post's id as its only parameter, which lets `remove` run them in one
  // loop. A new table that refers to posts needs its line here, or its rows outlive the post.
  const removals = [
    'DELETE FROM circle_post WHERE id = ?',
    'DELETE FROM circle_like WHERE post_id = ?',
    'DELETE FROM circle_comment WHERE post_id = ?',
    'DELETE FROM circle_notification WHERE post_id = ?',
  ].map(sql => database.prepare(sql));
  const likes = database.prepare(
    'SELECT user_id FROM circle_like WHERE post_id = ? ORDER BY rowid',
  );
  // The table's UNIQUE pair turns a second like into a statement that changes no rows, and `like`
  // relies on that count.
  const insertLike = database.prepare('INSERT OR IGNORE INTO circle_like VALUES (?, ?)');
  const removeLike = database.prepare('DELETE FROM circle_like WHERE post_id = ? AND user_id = ?');
  const comments = database.prepare('SELECT * FROM circle_comment WHERE post_id = ? ORDER BY id');
  const insertComment = database.prepare('INSERT INTO circle_comment VALUES (?, ?, ?, ?, ?)');
  // The condition on `user_id` is what keeps people from erasing the comments of others.
  const eraseComment = database.prepare(
    'UPDATE circle_comment SET content = NULL WHERE id = ? AND user_id = ?',
  );
  const read = (row: { post?: unknown }): Post => JSON.parse(String(row.post));

  // The order matters: authors come first because they see their own posts whatever the
  // visibility, even PRIVATE. For others friendship and blocks in either direction are settled
  // before the post's own setting counts.
  function maySee({ author, visibility, named }: Post, viewer: string): boolean {
    if (author === viewer) return true;
    // A mere customer is no friend: the author could not even pick them to be excluded.
    if (!friendships.listsAsFriend(author, viewer)) return false;
    if (friendships.hasBlocked(author, viewer) || friendships.hasBlocked(viewer, author)) {
      return false;
    }
    // With `named` holding only B, SELECTED shows the post to B and not to C, while EXCLUDED does
    // the reverse. With an empty list SELECTED shows it to no friend and EXCLUDED to all of them.
    return {
      ALL_FRIENDS: true,
      SELECTED: named.includes(viewer),
      EXCLUDED: !named.includes(viewer),
      PRIVATE: false,
    }[visibility];
  }

  // Gives undefined both for an unknown id and for a hidden post, so callers can use it as a plain
  // test of visibility.
  function find(id: string, viewer: string): Post | undefined {
    const row = one.get(id);
    const post = row && read(row);
    return post && maySee(post, viewer) ? post : undefined;
  }

  function remove({ id }: Post): void {
    for (const removal of removals) removal.run(id);
  }

  return {
    find,

    /** A hidden post is refused in the same words as one that never was. */
    require(id: string, viewer: string): Post {
      const post = find(id, viewer);
      if (!post) throw new Refusal('000404', '动态不存在或已不可见');
      return post;
    },

    /** The newest first. */
    *by(authors: readonly string[], viewer: string, before: string): Generator<Post> {
      // Rows are fetched only as the consumer asks for more, and hidden posts are dropped before
      // they are yielded. A page is therefore filled with visible posts, however many hidden ones
      // lie between.
      for (const row of older.iterate(before, JSON.stringify(authors))) {
        const post = read(row);
        if (maySee(post, viewer)) yield post;
      }
    },

    publish(draft: Omit<Post, 'id'>): Post {
      // The id is set before the post is turned into JSON, so that the stored copy carries it too.
      // `createdAt` is the caller's, but the order of the feed comes from the id.
      const post = { ...draft, id: nextId() };
      insertPost.run(post.id, post.author, JSON.stringify(post));
      return post;
    },

    remove,

    removeAllOf(author: string): void {
      // `all` has read every row before the first removal, so nothing is deleted under an open
      // query.
      for (const row of ofAuthor.all(author)) remove(read(row));
    },

    likersOf: ({ id }: Post) => likes.all(id).map(row => String(row.user_id)),

    like(post: Post, actor: string): void {
      // Liking again stops here, so it sends no second notification.
      if (insertLike.run(post.id, actor).changes === 0) return;
      notifications.add(post.author, { type: 'LIKE', actor, postId: post.id });
    },

    unlike(post: Post, actor: string): void {
      removeLike.run(post.id, actor);
      // Withdrawing the notice along with the like means that liking, unliking and liking again
      // leaves one notification, not two.
      notifications.withdrawLike(post.id, actor);
    },

    commentsOn: ({ id }: Post): Comment[] =>
      comments.all(id).map(row => ({
        id: String(row.id),
        userId: String(row.user_id),
        answeredUser: row.answered_user?.toString(),
        content: row.content?.toString(),
      })),

    comment(post: Post, actor: string, content: string, answeredUser?: string): void {
      // The id is drawn first because the comment and its notifications must share it:
      // `withdrawComment` finds them by it.
      const about = { actor, postId: post.id, commentId: nextId() };
      insertComment.run(about.commentId, post.id, actor, answeredUser ?? null, content);
      if (answeredUser) notifications.add(answeredUser, { type: 'REPLY', ...about });
      // The author is not told twice of one comment. If B answers C under A's post, C gets REPLY
      // and A gets COMMENT; if B answers A there, A gets only REPLY.
      if (answeredUser !== post.author) {
        notifications.add(post.author, { type: 'COMMENT', ...about });
      }
    },

    /** Its place stays, so that the answers to it still make sense. */
    deleteComment(id: string, userId: string): void {
      // An unknown id and somebody else's comment both change no rows and get the same refusal. It
      // has to come before the withdrawal, which does not check whose comment it is.
      if (eraseComment.run(id, userId).changes === 0) throw new Refusal('000404', '评论不存在');
      notifications.withdrawComment(id);
    },
  };
});
