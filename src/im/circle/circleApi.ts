/** Friends' posts. The server decides who sees which. */
import { queryOptions } from '@tanstack/react-query';
import { http, oneOrNone } from '../../auth/http/http';
import { isRefusal } from '../../core/errors';
import { path } from '../../core/path';
import { asNumber } from '../../core/read';
import { type CircleVisibility, readNotification, readPage, readPost } from './records';

export interface NewPost {
  content: string;
  imageUrls: string[];
  videoUrl?: string;
  visibilityType: CircleVisibility;
  visibilityUserIds: readonly string[];
}

const paged =
  <Item>(url: string, read: (item: unknown) => Item) =>
  async (cursor?: string, limit = 20) =>
    readPage(await http.get(url, { params: { cursor, limit } }), read);

export const circleApi = {
  createPost: (post: NewPost) => http.post('/circle/posts', post),
  deletePost: (postId: string) => http.delete(path`/circle/posts/${postId}`),
  /** Null when it has gone. */
  async getPost(postId: string) {
    const reply = await http.get(path`/circle/posts/${postId}`).catch(error => {
      if (!isRefusal(error)) throw error;
    });
    return oneOrNone(reply, readPost);
  },
  getFeed: paged('/circle/feed', readPost),
  getUserPosts: (userId: string, cursor?: string, limit?: number) =>
    paged(path`/circle/users/${userId}/posts`, readPost)(cursor, limit),

  likePost: (postId: string) => http.post(path`/circle/posts/${postId}/likes`),
  unlikePost: (postId: string) => http.delete(path`/circle/posts/${postId}/likes`),
  createComment: (postId: string, comment: { content: string; replyToCommentId?: string }) =>
    http.post(path`/circle/posts/${postId}/comments`, { postId, ...comment }),
  deleteComment: (commentId: string) => http.delete(path`/circle/comments/${commentId}`),

  getNotifications: paged('/circle/notifications', readNotification),
  getUnreadCount: async () => asNumber(await http.get('/circle/notifications/unread-count')) ?? 0,
  readAllNotifications: () => http.post('/circle/notifications/read-all'),
};

export const circleUnreadQuery = queryOptions({
  queryKey: ['circle', 'unread'],
  queryFn: circleApi.getUnreadCount,
  staleTime: 0,
});
