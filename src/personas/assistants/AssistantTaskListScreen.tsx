import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { Pressable } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { AppText, Empty, GroupedScreen } from '../../ui';
import { CardList, useCardStyles } from '../CardList';
import { UNCACHED } from '../queries';
import { type AssistantTask, assistantApi } from './assistantApi';
import { TaskHeading } from './TaskHeading';
import { formatTime } from './task';

export function AssistantTaskListScreen({ personaId }: ScreenProps<'AssistantTaskList'>) {
  const tasks = useQuery({
    queryKey: ['assistantTasks', personaId],
    queryFn: () => assistantApi.listTasks({ personaId, limit: 50 }),
    ...UNCACHED,
    staleTime: 0,
  });
  return (
    <GroupedScreen safeArea={false}>
      <CardList
        query={tasks}
        keyOf={({ id }) => id}
        renderItem={task => <TaskCard task={task} />}
        empty={<Empty description="还没有任务。直接在聊天里告诉助手你的目标。" />}
      />
    </GroupedScreen>
  );
}

function TaskCard({ task }: { task: AssistantTask }) {
  const navigation = useNavigation();
  const styles = useCardStyles();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => navigation.navigate('AssistantTaskDetail', { taskId: task.id })}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <TaskHeading task={task} lines={2} />
      <AppText variant="subhead" tone="secondary" numberOfLines={2}>
        {task.resultSummary || task.brief || '等待执行'}
      </AppText>
      <AppText variant="caption" tone="tertiary">
        {formatTime(task.createdAt)}
      </AppText>
    </Pressable>
  );
}
