import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, Tag, useAppTheme, useThemedStyles } from '../ui';
import { useDescription } from '../ui/accessibility';
import { Icon } from '../ui/icons/Icon';
import { pressOnSpace } from '../ui/keysAndMouse';
import { PRIORITY_LABELS, type Task, TaskStatus } from './task';
import { formatDueLabel } from './taskTimes';

interface Props {
  task: Task;
  /** The box shows already what has been asked for. */
  isToggling?: boolean;
  onPress(task: Task): void;
  onToggle(task: Task): void;
}

const PRIORITY_TONES = ['quiet', 'quiet', 'warning', 'danger'] as const;

export function TaskCard({ task, isToggling = false, onPress, onToggle }: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const { id, title, description, dueAt, subtasks } = task;
  const isDone = (task.status === TaskStatus.completed) !== isToggling;
  const priority = PRIORITY_LABELS[task.priority] ?? '';
  const due = dueAt ? formatDueLabel(dueAt) : '无截止时间';
  const doneCount = subtasks.filter(({ completed }) => completed === 1).length;
  const facts = [due, `${doneCount}/${subtasks.length} 子任务`, `${task.commentCount} 条评论`];
  // The label has the first of them.
  const described = useDescription(facts.slice(1).join('，'), description);
  const toggle = () => onToggle(task);
  return (
    <View style={styles.card}>
      <Pressable
        accessibilityRole="checkbox"
        accessibilityLabel={`切换任务完成状态-${id}`}
        aria-checked={isDone}
        onPress={toggle}
        {...pressOnSpace(toggle)}
        style={styles.box}
      >
        <Icon
          name={isDone ? 'check-circle' : 'circle-outline'}
          color={isDone ? colors.action.accent : colors.border.strong}
        />
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${title}，${priority}，${due}`}
        {...described.of}
        onPress={() => onPress(task)}
        style={({ pressed }) => [styles.body, pressed && styles.pressed]}
      >
        <View style={styles.heading}>
          <AppText
            variant="bodyMedium"
            tone={isDone ? 'tertiary' : 'primary'}
            numberOfLines={2}
            style={[styles.title, isDone && styles.done]}
          >
            {title}
          </AppText>
          <Tag text={priority} tone={PRIORITY_TONES[task.priority]} />
        </View>
        {!!description && (
          <AppText variant="subhead" tone="tertiary" numberOfLines={2} {...described.more}>
            {description}
          </AppText>
        )}
        <View style={styles.facts} {...described.text}>
          {facts.map(fact => (
            <AppText key={fact} variant="caption" tone="tertiary">
              {fact}
            </AppText>
          ))}
        </View>
      </Pressable>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      flexDirection: 'row',
      marginBottom: spacing.space2,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    box: { padding: spacing.space3, outlineOffset: -2 },
    body: { flex: 1, gap: spacing.space1, padding: spacing.space3, paddingLeft: 0 },
    pressed: { opacity: 0.55 },
    heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    title: { flex: 1 },
    done: { textDecorationLine: 'line-through' },
    facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.space3 },
  });
