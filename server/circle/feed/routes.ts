/*
 * Serves the feed over HTTP: posts, likes, comments and the notifications about them. A request
 * for a post first goes through the visibility check of the posts store, then through the limits
 * kept here, and only then changes anything, inside `changes.run`. Lists are read lazily and cut
 * into pages by `cursorPage`, after hidden items have been dropped. Stored records become answers
 * by adding the people's details and what depends on the viewer, such as whether a post is their
 * own.
 */
import { asText } from '../../../src/core/read';
import { beijingTime } from '../../../src/core/time/beijingTime';
import { LONGEST_COMMENT } from '../../../src/im/circle/records';
import type { Api, Context } from '../../context';
import { friendshipsOf } from '../../friends/friendships';
import { showPerson } from '../../people/people';
import { dailyAllowance } from '../../records/allowance';
import { readCount } from '../../records/paging';
import { bodyOf, Refusal, success } from '../../replies';
import { readDraft } from './draft';
import { notificationsOf } from './notifications';
import { type Post, postsOf } from './posts';

/** All of them come with the post. */
const MOST_COMMENTS = 500;
/** Of one person's, so that there is room for others. */
const MOST_OWN_COMMENTS = 100;
/** Characters of all of these. */
const MOST_OWN_WORDS = 10_000;
/** They come to all friends. */
const DAILY_POSTS = 100;
/** Sorts behind every id. */
const NO_CURSOR = 'z';

export function addFeedRoutes(api: Api, context: Context): void {
  const { accounts, changes, now } = context;
  const posts = postsOf(context);
  const notifications = notificationsOf(context);
  const publications = dailyAllowance(context, 'circle_publications', DAILY_POSTS);
  const person = (userId: string) => showPerson(accounts, userId);

  // Erased comments stay in the list with a substitute text but are not counted: five comments of
  // which two are erased give a `commentCount` of 3 and a list of five.
  function show(post: Post, viewer: string) {
    const likers = posts.likersOf(post);
    const comments = posts.commentsOn(post);
    return {
      id: BigInt(post.id),
      author: person(post.author),
      createdAt: beijingTime(post.createdAt),
      mine: post.author === viewer,
      content: post.content,
      media: post.media,
      liked: likers.includes(viewer),
      likeCount: likers.length,
      likes: likers.map(person),
      commentCount: comments.filter(({ content }) => content).length,
      comments: comments.map(({ id, userId, answeredUser, content }) => ({
        id: BigInt(id),
        user: person(userId),
        replyToUser: answeredUser && person(answeredUser),
        content: content ?? '该评论已删除',
        mine: userId === viewer,
        deleted: !content,
      })),
    };
  }

  function listPosts(authors: readonly string[], viewer: string, query: Query) {
    // The page is cut before `show` runs, so likes and comments are queried only for the posts
    // that are sent.
    const page = cursorPage(query, before => posts.by(authors, viewer, before));
    return success({ ...page, data: page.data.map(post => show(post, viewer)) });
  }

  api.get('/circle/feed', request => {
    const { id } = request.var.account;
    // The viewer's own id is added to those of their friends, so that their own posts appear in
    // the feed.
    return listPosts([id, ...friendshipsOf(context).idsOf(id)], id, request.req.query());
  });

  // There is no refusal for a stranger's or an unknown id: the visibility check filters out every
  // post and the page is simply empty.
  api.get('/circle/users/:id/posts', request =>
    listPosts([request.req.param('id')], request.var.account.id, request.req.query()),
  );

  api.post('/circle/posts', async request => {
    // The draft is read before the allowance is taken, so one that is refused here costs none of
    // the day's posts.
    const draft = await readDraft(context, await bodyOf(request));
    const author = request.var.account.id;
    if (!publications.take(author)) throw new Refusal('000429', '今日发布已达上限，请明天再发');
    const post = posts.publish({ ...draft, author, createdAt: now() });
    return success(BigInt(post.id));
  });

  api.get('/circle/posts/:id', request => {
    const viewer = request.var.account.id;
    return success(show(posts.require(request.req.param('id'), viewer), viewer));
  });

  api.delete('/circle/posts/:id', request => {
    const userId = request.var.account.id;
    // Whoever cannot see the post is refused here already, as if it did not exist. The refusal
    // below reaches only people who can see it.
    const post = posts.require(request.req.param('id'), userId);
    if (post.author !== userId) throw new Refusal('000403', '只能删除自己的动态');
    changes.run(() => posts.remove(post));
    return success();
  });

  api.on(['POST', 'DELETE'], '/circle/posts/:id/likes', request => {
    const userId = request.var.account.id;
    const post = posts.require(request.req.param('id'), userId);
    // The method is taken off its object and called without it. That works because `like` and
    // `unlike` use only their arguments and the enclosing scope, never `this`.
    const change = request.req.method === 'POST' ? posts.like : posts.unlike;
    changes.run(() => change(post, userId));
    return success();
  });

  api.post('/circle/posts/:id/comments', async request => {
    // The body is awaited before the post and its comments are read. Nothing is awaited
    // afterwards, so no other request can add a comment between the counting and the insert.
    const body = await bodyOf(request);
    const userId = request.var.account.id;
    const post = posts.require(request.req.param('id'), userId);
    const content = asText(body.content)?.trim();
    if (!content) throw new Refusal('000400', '评论内容不能为空');
    if (content.length > LONGEST_COMMENT) throw new Refusal('000400', '评论内容过长');
    const answeredId = asText(body.replyToCommentId);
    const comments = posts.commentsOn(post);
    const own = comments.filter(comment => comment.userId === userId);
    // The sum starts with the new comment: with 9,990 characters written before, one of 10 still
    // fits and one of 11 is refused. Erased comments add no characters here, though they still
    // count towards both limits on number.
    const words = own.reduce((sum, { content = '' }) => sum + content.length, content.length);
    if (
      comments.length >= MOST_COMMENTS ||
      own.length >= MOST_OWN_COMMENTS ||
      words > MOST_OWN_WORDS
    )
      throw new Refusal('000400', '评论数已达上限');
    // The search covers this post's comments only, so the id of a comment under another post is
    // refused like an erased one. Without an id nothing is found and it becomes a plain comment.
    const answered = comments.find(({ id }) => id === answeredId);
    if (answeredId && !answered?.content) throw new Refusal('000404', '回复的评论已删除');
    changes.run(() => posts.comment(post, userId, content, answered?.userId));
    return success();
  });

  // The post's visibility is not asked, so people can erase their own comment even after the post
  // has been hidden from them.
  api.delete('/circle/comments/:id', request => {
    changes.run(() => posts.deleteComment(request.req.param('id'), request.var.account.id));
    return success();
  });

  api.get('/circle/notifications', request => {
    const userId = request.var.account.id;
    // Notices about posts that are gone or hidden are skipped while reading, before the page is
    // counted, so they leave no gaps in it.
    const page = cursorPage(request.req.query(), before =>
      notifications.of(userId, before).filter(({ postId }) => posts.find(postId, userId)),
    );
    const data = page.data.map(({ actor, createdAt, ...rest }) => ({
      ...rest,
      actor: person(actor),
      createdAt: beijingTime(createdAt),
    }));
    return success({ ...page, data });
  });

  api.get('/circle/notifications/unread-count', request => {
    const userId = request.var.account.id;
    // Applies the same test as the list above, so the count includes no notice that the list would
    // hide.
    return success(notifications.unreadPostIds(userId).filter(id => posts.find(id, userId)).length);
  });

  api.post('/circle/notifications/read-all', request => {
    notifications.readAll(request.var.account.id);
    return success();
  });
}

type Query = Partial<Record<'cursor' | 'limit', string>>;

/** The cursor is the id of the last item before: what is added meanwhile shifts no page. */
function cursorPage<Item extends { id: string }>(
  { cursor, limit }: Query,
  itemsBefore: (id: string) => IteratorObject<Item>,
) {
  const size = readCount(limit, 20, 100);
  // One item more than the page is read, just to learn whether anything follows. With a size of 20
  // and 21 found, 20 are returned and the cursor is the id of the 20th; the next page then begins
  // with the 21st.
  const found = [...itemsBefore(cursor || NO_CURSOR).take(size + 1)];
  const data = found.slice(0, size);
  const hasMore = found.length > size;
  return { data, hasMore, nextCursor: hasMore ? data.at(-1)?.id : null };
}
