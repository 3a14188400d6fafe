import { useNavigation } from '@react-navigation/native';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useOwnUsername } from '../auth/ownUser';
import { isRefusal } from '../core/errors';
import { pushRoute } from '../core/navigation/navigation';
import type { ScreenProps } from '../core/navigation/routes';
import { useRefetchOnFocus } from '../core/query/useRefetchOnFocus';
import { useGroupStore } from '../im/groups/groupStore';
import {
  AboveKeyboard,
  AppText,
  type AppTheme,
  Avatar,
  Button,
  besideField,
  Empty,
  GroupedScreen,
  ListRow,
  QueryView,
  SettingsSection,
  useThemedStyles,
} from '../ui';
import { Icon } from '../ui/icons/Icon';
import { CommentInput, Comments } from './Comments';
import { sourceRoomOf, type Task, TaskStatus } from './task';
import { useTaskDetail } from './taskQueries';
import { useCompletion } from './useCompletion';

export function TaskDetailScreen({ taskId }: ScreenProps<'TaskDetail'>) {
  const detail = useTaskDetail(taskId);
  useRefetchOnFocus(detail);
  return (
    <GroupedScreen safeArea={false}>
      {/* It was given to somebody else, perhaps by the user a moment ago. */}
      {isRefusal(detail.error) ? (
        <Empty title="任务不存在或不可见" />
      ) : (
        <QueryView query={detail}>
          {/* A push can put another task into this screen. */}
          {task => <Detail key={task.id} task={task} />}
        </QueryView>
      )}
    </GroupedScreen>
  );
}

function Detail({ task }: { task: Task }) {
  const styles = useThemedStyles(createStyles);
  const ownId = useOwnUsername();
  const groups = useGroupStore(state => state.groups);
  const sourceRoom = sourceRoomOf(task, ownId, groups);
  return (
    <AboveKeyboard>
      <ScrollView contentContainerStyle={styles.page} {...besideField}>
        <Summary task={task} mayAct={[task.creator.userId, task.assignee.userId].includes(ownId)} />
        {task.subtasks.length > 0 && (
          <SettingsSection title="子任务">
            <View style={styles.card}>
              {task.subtasks.map(({ id, title, completed }) => (
                <AppText key={id} variant="callout" tone={completed ? 'tertiary' : 'primary'}>
                  {`${completed ? '已完成' : '待完成'} · ${title}`}
                </AppText>
              ))}
            </View>
          </SettingsSection>
        )}
        {sourceRoom && (
          <SettingsSection>
            <ListRow
              title="查看原消息"
              leading={<Icon name="message-text-outline" />}
              onPress={() => pushRoute('ChatRoom', sourceRoom)}
            />
          </SettingsSection>
        )}
        <Comments task={task} />
      </ScrollView>
      <CommentInput taskId={task.id} />
    </AboveKeyboard>
  );
}

function Summary({ task, mayAct }: { task: Task; mayAct: boolean }) {
  const styles = useThemedStyles(createStyles);
  const navigation = useNavigation();
  const completion = useCompletion();
  const { id, title, description, assignee } = task;
  const isOpen = task.status === TaskStatus.open;
  return (
    <SettingsSection>
      <View style={styles.card}>
        <View style={styles.heading}>
          <AppText variant="title2" selectable style={styles.fill}>
            {title}
          </AppText>
          {mayAct && (
            <Button
              type="secondary"
              size="small"
              title="编辑"
              accessibilityLabel="编辑任务"
              onPress={() => navigation.navigate('TaskEdit', { taskId: id })}
            />
          )}
        </View>
        <View style={styles.assignee}>
          <Avatar source={{ uri: assignee.avatar }} name={assignee.name} size={24} />
          <AppText variant="subhead" tone="secondary" numberOfLines={1} style={styles.fill}>
            {assignee.name}
          </AppText>
        </View>
        <AppText variant="callout" tone={description ? 'secondary' : 'tertiary'} selectable>
          {description || '暂无描述'}
        </AppText>
        {mayAct && (
          <Button
            type={isOpen ? 'primary' : 'secondary'}
            size="large"
            title={isOpen ? '标记为已完成' : '重新打开'}
            onPress={() => completion.run(task)}
          />
        )}
      </View>
    </SettingsSection>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    page: { gap: spacing.space4, padding: spacing.space4 },
    card: { gap: spacing.space3, padding: spacing.space4 },
    heading: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.space3 },
    assignee: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    fill: { flex: 1 },
  });
