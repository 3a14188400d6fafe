/**
 * Nothing tells the app of what friends do here, so a screen that opens shows what it has and asks
 * again. What has not changed keeps its identity, and is not drawn again.
 */
import { infiniteQueryOptions, type QueryKey, queryOptions } from '@tanstack/react-query';
import { queryClient } from '../../core/query/queryClient';
import { circleApi } from '../../im/circle/circleApi';
import type { CursorPage } from '../../im/circle/records';

const cursorQuery = <Item>(
  queryKey: QueryKey,
  fetchPage: (cursor?: string) => Promise<CursorPage<Item>>,
) =>
  infiniteQueryOptions({
    queryKey,
    queryFn: ({ pageParam }) => fetchPage(pageParam || undefined),
    initialPageParam: '',
    getNextPageParam: last => last.nextCursor,
    staleTime: 0,
  });

export const feedQuery = cursorQuery(['circle', 'feed'], circleApi.getFeed);

export const userPostsQuery = (userId: string) =>
  cursorQuery(['circle', 'user', userId], cursor => circleApi.getUserPosts(userId, cursor));

export const notificationsQuery = cursorQuery(
  ['circle', 'notifications'],
  circleApi.getNotifications,
);

export const postQuery = (postId: string) =>
  queryOptions({
    queryKey: ['circle', 'post', postId],
    queryFn: () => circleApi.getPost(postId),
    staleTime: 0,
  });

/** After every change: a post may stand in several lists. */
export const reloadCircle = () => void queryClient.invalidateQueries({ queryKey: ['circle'] });
