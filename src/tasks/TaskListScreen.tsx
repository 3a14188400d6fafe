import { useNavigation } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { Pressable, SectionList, StyleSheet, View } from 'react-native';
import { useToday } from '../core/device/today';
import type { ScreenProps } from '../core/navigation/routes';
import { USUAL_PAGE } from '../core/query/pagedQuery';
import { useRefetchOnFocus } from '../core/query/useRefetchOnFocus';
import {
  AppText,
  type AppTheme,
  BackButton,
  Empty,
  GroupedScreen,
  QueryFallback,
  ScreenHeader,
  SectionHeader,
  SegmentedControl,
  TextButton,
  useAppTheme,
  useThemedStyles,
} from '../ui';
import { Icon } from '../ui/icons/Icon';
import { paging } from '../ui/lists/paging';
import { usePull } from '../ui/lists/usePull';
import { buildSections } from './sections';
import { TaskCard } from './TaskCard';
import { type Task, TaskStatus } from './task';
import { useTaskList } from './taskQueries';
import { useCompletion } from './useCompletion';

const VIEWS = [
  { value: 'assigned', label: '我负责的' },
  { value: 'created', label: '我创建的' },
  { value: 'following', label: '关注' },
  { value: 'completed', label: '已完成' },
] as const;

const FAILURE = { title: '任务加载失败', otherwise: '请检查网络后重试' };

export function TaskListScreen({ initialView = 'assigned' }: ScreenProps<'TaskList'>) {
  const styles = useThemedStyles(createStyles);
  const navigation = useNavigation();
  const [view, setView] = useState(initialView);
  const [showsCompleted, setShowsCompleted] = useState(false);
  const list = useTaskList(view);
  const { data } = list;
  const pull = usePull(list);
  const isUnfolded = showsCompleted || view === 'completed';
  const today = useToday();
  const sections = useMemo(
    () => buildSections(data ?? [], isUnfolded, today),
    [data, isUnfolded, today],
  );
  // Years of completed tasks are not fetched only to be hidden: a page of nothing else is the last.
  const isRestHidden =
    !isUnfolded && data?.slice(-USUAL_PAGE).every(({ status }) => status === TaskStatus.completed);
  useRefetchOnFocus(list);

  const create = () => navigation.navigate('TaskEdit', {});
  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader
        title="任务"
        left={<BackButton />}
        right={<TextButton title="新建" accessibilityLabel="新建任务" onPress={create} />}
      />
      <View style={styles.views}>
        <SegmentedControl value={view} options={VIEWS} onChange={setView} />
      </View>
      <SectionList
        key={view}
        sections={sections.map(section => ({ ...section, key: section.title }))}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <Row task={item} />}
        renderSectionHeader={({ section }) => (
          <SectionHeader
            title={section.title}
            action={
              section.kind === 'completed' &&
              view !== 'completed' && <Fold isOpen={showsCompleted} onChange={setShowsCompleted} />
            }
          />
        )}
        stickySectionHeadersEnabled={false}
        initialNumToRender={USUAL_PAGE}
        contentContainerStyle={[styles.list, sections.length === 0 && styles.blank]}
        {...pull}
        {...paging(isRestHidden ? undefined : list)}
        ListEmptyComponent={
          data ? <Empty title="暂无任务" /> : <QueryFallback query={list} failure={FAILURE} />
        }
      />
    </GroupedScreen>
  );
}

function Row({ task }: { task: Task }) {
  const navigation = useNavigation();
  const completion = useCompletion({ takesRow: true });
  return (
    <TaskCard
      task={task}
      isToggling={completion.isBusy}
      onPress={({ id }) => navigation.navigate('TaskDetail', { taskId: id })}
      onToggle={completion.run}
    />
  );
}

function Fold({ isOpen, onChange }: { isOpen: boolean; onChange(isOpen: boolean): void }) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable accessibilityRole="button" onPress={() => onChange(!isOpen)} style={styles.fold}>
      <AppText variant="subhead" tone="tertiary">
        {isOpen ? '隐藏已完成事项' : '显示已完成事项'}
      </AppText>
      <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={colors.icon.secondary} />
    </Pressable>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    views: {
      paddingHorizontal: spacing.space4,
      paddingBottom: spacing.space2,
      backgroundColor: colors.background.canvas,
    },
    blank: { flexGrow: 1 },
    list: { paddingHorizontal: spacing.space4, paddingBottom: spacing.space8 },
    fold: { flexDirection: 'row', alignItems: 'center', gap: spacing.space1, minHeight: 44 },
  });
