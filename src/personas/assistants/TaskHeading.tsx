import { View } from 'react-native';
import { AppText, Tag } from '../../ui';
import { useCardStyles } from '../CardList';
import type { AssistantTask } from './assistantApi';
import { statusStyle, TASK_STATUS_LABELS } from './task';

export function TaskHeading({ task, lines }: { task: AssistantTask; lines?: number }) {
  const { row, fill } = useCardStyles();
  const { title, status } = task;
  return (
    <View style={row}>
      <AppText variant="headline" numberOfLines={lines} style={fill}>
        {title}
      </AppText>
      <Tag text={TASK_STATUS_LABELS.get(status) ?? status} tone={statusStyle(status)} />
    </View>
  );
}
