import { useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import type { CircleComment } from '../../../im/circle/records';
import { AppText, type AppTheme, confirm, useThemedStyles } from '../../../ui';
import { openMenuByMouse } from '../../../ui/keysAndMouse';

const SHOWN_AT_FIRST = 3;

interface Props {
  comments: readonly CircleComment[];
  onAnswer(comment: CircleComment): void;
  onDelete(commentId: string): void;
}

export function Comments({ comments, onAnswer, onDelete }: Props) {
  const styles = useThemedStyles(createStyles);
  const [showsAll, setShowsAll] = useState(false);
  const shown = showsAll ? comments : comments.slice(0, SHOWN_AT_FIRST);
  // A right click slips more easily than a long press.
  const askToDelete = async ({ id }: CircleComment) => {
    const answers = { confirmText: '删除', danger: true };
    if (await confirm('删除评论', '确定删除这条评论吗？', answers)) onDelete(id);
  };
  return (
    <>
      {shown.map(comment => (
        <Pressable
          key={comment.id}
          accessibilityRole="button"
          disabled={comment.deleted}
          style={styles.line}
          onPress={() => onAnswer(comment)}
          onLongPress={() => comment.mine && onDelete(comment.id)}
          {...(comment.mine && !comment.deleted && openMenuByMouse(() => askToDelete(comment)))}
        >
          <AppText variant="subhead" tone={comment.deleted ? 'tertiary' : 'primary'}>
            <Text style={styles.name}>{comment.user.name}</Text>
            {comment.replyToUser && ' 回复 '}
            <Text style={styles.name}>{comment.replyToUser?.name}</Text>：{comment.content}
          </AppText>
        </Pressable>
      ))}
      {shown.length < comments.length && (
        <Pressable accessibilityRole="button" style={styles.line} onPress={() => setShowsAll(true)}>
          <AppText variant="subhead" tone="tertiary">
            查看全部 {comments.length} 条评论
          </AppText>
        </Pressable>
      )}
    </>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    line: { paddingVertical: spacing.space1 },
    name: { fontWeight: '600', color: colors.action.accentPressed },
  });
