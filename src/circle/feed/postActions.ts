/** What a post's card asks for, the same on every screen. Nothing shows before the server has it. */
import { explain, RefusedError } from '../../core/errors';
import { pushRoute } from '../../core/navigation/navigation';
import { circleApi } from '../../im/circle/circleApi';
import type { CirclePost } from '../../im/circle/records';
import { showToast, withNotice } from '../../ui';
import { reloadCircle } from './queries';

export interface PostActions {
  onLike(post: CirclePost): void;
  /** Rejects when the comment was not stored. */
  onComment(postId: string, content: string, replyToCommentId?: string): Promise<unknown>;
  onDeletePost(postId: string): void;
  onDeleteComment(commentId: string): void;
  onUserPress(userId: string): void;
}

export const postActions = {
  onLike: ({ id, liked }) =>
    attempt(liked ? circleApi.unlikePost(id) : circleApi.likePost(id), '操作失败，请稍后重试'),
  // Also after a refusal: as a rule what it answers has gone meanwhile.
  onComment: (postId, content, replyToCommentId) =>
    circleApi.createComment(postId, { content, replyToCommentId }).finally(reloadCircle),
  onDeletePost: postId => attempt(circleApi.deletePost(postId), '删除失败，请稍后重试'),
  onDeleteComment: commentId => attempt(circleApi.deleteComment(commentId), '删除失败，请稍后重试'),
  onUserPress: userId => pushRoute('CircleUser', { userId }),
} satisfies PostActions;

/** Resolves to whether it was done. */
async function attempt(request: Promise<unknown>, failure: string): Promise<boolean> {
  try {
    await withNotice(request);
  } catch (error) {
    showToast(explain(error, failure));
    // As a rule the post has gone meanwhile.
    if (error instanceof RefusedError) reloadCircle();
    return false;
  }
  reloadCircle();
  return true;
}
