/** The circle's records, and how they are read from a reply. */

import { asFields, asList, asNumber, asOneOf, asText, isFields } from '../../core/read';
import { HOWEVER_OLD, readInstant } from '../../core/time/beijingTime';

export const VISIBILITIES = ['ALL_FRIENDS', 'SELECTED', 'EXCLUDED', 'PRIVATE'] as const;
export type CircleVisibility = (typeof VISIBILITIES)[number];

export const LONGEST_POST = 2000;
export const LONGEST_COMMENT = 2000;
export const MOST_PICTURES = 9;

export type CirclePerson = ReturnType<typeof readPerson>;
export type CircleMedia = ReturnType<typeof readMedia>;
export type CircleComment = ReturnType<typeof readComment>;
export type CirclePost = ReturnType<typeof readPost>;
export type CircleNotificationItem = ReturnType<typeof readNotification>;

export interface CursorPage<Item> {
  data: Item[];
  /** Missing on the last page. */
  nextCursor?: string;
}

export function readPage<Item>(value: unknown, read: (item: unknown) => Item): CursorPage<Item> {
  const { data, hasMore, nextCursor } = asFields(value);
  return {
    data: asList(data).map(read),
    nextCursor: hasMore === true ? asText(nextCursor) : undefined,
  };
}

export function readPost(value: unknown) {
  const post = asFields(value);
  return {
    id: asText(post.id) ?? '',
    author: readPerson(post.author),
    createdAt: readTime(post.createdAt),
    mine: post.mine === true,
    content: asText(post.content) ?? '',
    media: asList(post.media).map(readMedia),
    liked: post.liked === true,
    likeCount: asNumber(post.likeCount) ?? 0,
    commentCount: asNumber(post.commentCount) ?? 0,
    likes: asList(post.likes).map(readPerson),
    comments: asList(post.comments).map(readComment),
  };
}

export function readNotification(value: unknown) {
  const item = asFields(value);
  return {
    id: asText(item.id) ?? '',
    type: asOneOf(item.type, ['LIKE', 'COMMENT', 'REPLY']),
    actor: readPerson(item.actor),
    postId: asText(item.postId) ?? '',
    createdAt: readTime(item.createdAt),
  };
}

export function readPerson(value: unknown) {
  const person = asFields(value);
  const userId = asText(person.userId) ?? '';
  return { userId, name: asText(person.nickname) ?? userId, avatar: asText(person.avatar) };
}

function readMedia(value: unknown) {
  const item = asFields(value);
  return {
    isVideo: item.type === 'video',
    url: asText(item.url) ?? '',
    coverUrl: asText(item.coverUrl),
    /** Seconds. */
    duration: asNumber(item.duration),
  };
}

function readComment(value: unknown) {
  const comment = asFields(value);
  return {
    id: asText(comment.id) ?? '',
    user: readPerson(comment.user),
    replyToUser: isFields(comment.replyToUser) ? readPerson(comment.replyToUser) : undefined,
    content: asText(comment.content) ?? '',
    mine: comment.mine === true,
    deleted: comment.deleted === true,
  };
}

/** Undefined also for a zero, which is no time. */
const readTime = (value: unknown) => readInstant(asText(value) ?? '', HOWEVER_OLD) || undefined;
