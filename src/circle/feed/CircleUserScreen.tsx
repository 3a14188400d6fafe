import { useInfiniteQuery } from '@tanstack/react-query';
import type { ScreenProps } from '../../core/navigation/routes';
import { Screen } from '../../ui';
import { PostList } from './PostList';
import { userPostsQuery } from './queries';

export function CircleUserScreen({ userId }: ScreenProps<'CircleUser'>) {
  return (
    <Screen safeArea={false}>
      <PostList query={useInfiniteQuery(userPostsQuery(userId))} emptyText="暂无可见动态" />
    </Screen>
  );
}
