import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import type { ScreenProps } from '../../core/navigation/routes';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import { Empty, FormColumn, QueryFallback, Screen } from '../../ui';
import { CirclePostCard } from './card/CirclePostCard';
import { postActions } from './postActions';
import { postQuery } from './queries';

export function CircleDetailScreen({ postId }: ScreenProps<'CircleDetail'>) {
  const navigation = useNavigation();
  const query = useQuery(postQuery(postId));
  useRefetchOnFocus(query);

  const deleteAndLeave = async () => {
    if (await postActions.onDeletePost(postId)) navigation.goBack();
  };

  return (
    <Screen safeArea={false}>
      {query.data === null ? (
        <Empty title="动态不存在或已不可见" />
      ) : query.data ? (
        <FormColumn style={{ padding: 0 }}>
          <CirclePostCard post={query.data} {...postActions} onDeletePost={deleteAndLeave} />
        </FormColumn>
      ) : (
        <QueryFallback query={query} />
      )}
    </Screen>
  );
}
