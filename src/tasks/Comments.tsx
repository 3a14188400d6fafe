import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useOwnUsername } from '../auth/ownUser';
import { useRefetchOnFocus } from '../core/query/useRefetchOnFocus';
import {
  ActionBar,
  AppText,
  type AppTheme,
  Avatar,
  Button,
  Input,
  QueryView,
  SettingsSection,
  useAction,
  useThemedStyles,
} from '../ui';
import type { Task, TaskComment } from './task';
import { useCreateComment, useDeleteComment, useTaskComments } from './taskQueries';

export function Comments({ task }: { task: Task }) {
  const styles = useThemedStyles(createStyles);
  const query = useTaskComments(task.id);
  useRefetchOnFocus(query);
  return (
    <SettingsSection title="评论">
      <View style={styles.card}>
        <QueryView query={query}>
          {comments =>
            comments.length === 0 ? (
              <AppText variant="callout" tone="tertiary">
                暂无评论
              </AppText>
            ) : (
              comments.map(comment => <Comment key={comment.id} task={task} comment={comment} />)
            )
          }
        </QueryView>
      </View>
    </SettingsSection>
  );
}

function Comment({ task, comment: { id, user, content } }: { task: Task; comment: TaskComment }) {
  const styles = useThemedStyles(createStyles);
  const mayDelete = [user.userId, task.creator.userId].includes(useOwnUsername());
  const deletion = useAction(useDeleteComment().mutateAsync, {
    failure: '删除失败，请重试',
    hasNotice: true,
    takesRow: true,
  });
  return (
    <View style={styles.comment}>
      <Avatar source={{ uri: user.avatar }} name={user.name} size={32} />
      <View style={styles.texts}>
        <AppText variant="footnote" tone="tertiary" numberOfLines={1}>
          {user.name}
        </AppText>
        <AppText variant="callout" selectable>
          {content}
        </AppText>
      </View>
      {mayDelete && (
        <Button
          type="ghost"
          size="small"
          title="删除"
          accessibilityLabel={`删除评论-${id}`}
          textStyle={styles.quiet}
          onPress={() => deletion.run({ taskId: task.id, commentId: id })}
        />
      )}
    </View>
  );
}

export function CommentInput({ taskId }: { taskId: string }) {
  const styles = useThemedStyles(createStyles);
  const [text, setText] = useState('');
  const { mutateAsync } = useCreateComment();
  const sending = useAction((typed: string) => mutateAsync({ taskId, content: typed.trim() }), {
    failure: '评论发送失败，请重试',
    // What was typed meanwhile stays.
    onDone: (_, sent) => setText(now => (now.startsWith(sent) ? now.slice(sent.length) : now)),
  });
  const submitComment = () => {
    if (text.trim()) void sending.run(text);
  };
  return (
    <ActionBar>
      <View style={styles.writing}>
        <Input
          accessibilityLabel="输入评论"
          placeholder="输入评论"
          value={text}
          returnKeyType="send"
          blurOnSubmit={false}
          containerStyle={styles.input}
          onChangeText={setText}
          onSubmitEditing={submitComment}
        />
        <Button
          title="发送"
          accessibilityLabel="发送评论"
          loading={sending.isBusy}
          containerStyle={styles.send}
          onPress={submitComment}
        />
      </View>
    </ActionBar>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    card: { gap: spacing.space4, padding: spacing.space4 },
    comment: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.space3 },
    texts: { flex: 1 },
    quiet: { color: colors.text.tertiary, fontWeight: '400' },
    writing: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    send: { minWidth: 72 },
    input: { flex: 1, marginBottom: 0 },
  });
