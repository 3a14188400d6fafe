import { useNavigation } from '@react-navigation/native';
import type { ScreenProps } from '../../core/navigation/routes';
import { Empty, GroupedScreen, QueryList } from '../../ui';
import { spacing } from '../../ui/theme/theme';
import { useGroupSquareList } from './queries';
import { SquareGroupCard } from './SquareGroupCard';

export function GroupSquareListScreen({ mode, keyword }: ScreenProps<'GroupSquareList'>) {
  const navigation = useNavigation();
  return (
    <GroupedScreen safeArea={false}>
      <QueryList
        query={useGroupSquareList({ sort: mode, keyword })}
        keyOf={({ groupId }) => groupId}
        contentStyle={{ padding: spacing.space4, gap: spacing.space3 }}
        failure={{ otherwise: '加载失败，请稍后重试' }}
        empty={<Empty title="暂时没有更多群了" />}
        renderItem={group => (
          <SquareGroupCard
            group={group}
            onPress={({ groupId }) => navigation.navigate('GroupSquareDetail', { groupId })}
          />
        )}
      />
    </GroupedScreen>
  );
}
