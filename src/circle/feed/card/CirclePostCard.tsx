import { memo, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useToday } from '../../../core/device/today';
import { localTime, toDateAndTime } from '../../../core/time/calendar';
import { formatTime } from '../../../core/time/timeLabel';
import type { CircleComment, CirclePost } from '../../../im/circle/records';
import {
  AppText,
  type AppTheme,
  Avatar,
  confirm,
  IconButton,
  useAppTheme,
  useThemedStyles,
} from '../../../ui';
import { chosen } from '../../../ui/accessibility';
import { Icon, type IconName } from '../../../ui/icons/Icon';
import type { PostActions } from '../postActions';
import { CommentComposer } from './CommentComposer';
import { Comments } from './Comments';
import { Likers } from './Likers';
import { MediaGrid } from './MediaGrid';

type Props = PostActions & { post: CirclePost };

/** Draws a post, and leaves every request to whoever holds it. */
export const CirclePostCard = memo(function CirclePostCard({ post, ...actions }: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const [isComposing, setIsComposing] = useState(false);
  const [text, setText] = useState('');
  const [answeredId, setAnsweredId] = useState<string>();
  // A comment that has been deleted meanwhile can't be answered any more.
  const answered = post.comments.find(({ id, deleted }) => id === answeredId && !deleted);

  const answer = ({ id }: CircleComment) => {
    // A second press goes back to commenting on the post itself.
    setAnsweredId(isComposing && id === answeredId ? undefined : id);
    setIsComposing(true);
  };
  const send = async (content: string) => {
    await actions.onComment(post.id, content, answered?.id);
    setText('');
    setAnsweredId(undefined);
    setIsComposing(false);
  };

  return (
    <View role="article" style={styles.card}>
      <Heading post={post} {...actions} />
      {!!post.content && <AppText selectable>{post.content}</AppText>}
      {post.media.length > 0 && <MediaGrid media={post.media} />}
      <View style={styles.actions}>
        <Counter
          label="点赞"
          icon={post.liked ? 'heart' : 'heart-outline'}
          color={post.liked ? colors.status.danger : undefined}
          count={post.likeCount}
          isOn={post.liked}
          onPress={() => actions.onLike(post)}
        />
        <Counter
          label="评论"
          icon="comment-outline"
          count={post.commentCount}
          isOn={isComposing}
          onPress={() => setIsComposing(!isComposing)}
        />
      </View>
      {post.likes.length + post.comments.length > 0 && (
        <View style={styles.echo}>
          <Likers people={post.likes} onPress={actions.onUserPress} />
          <Comments comments={post.comments} onAnswer={answer} onDelete={actions.onDeleteComment} />
        </View>
      )}
      {isComposing && (
        <CommentComposer
          text={text}
          answered={answered}
          onChangeText={setText}
          send={send}
          onClose={() => setIsComposing(false)}
        />
      )}
    </View>
  );
});

function Heading({ post: { id, author, createdAt, mine }, onUserPress, onDeletePost }: Props) {
  const styles = useThemedStyles(createStyles);
  const askToDelete = async () => {
    const answers = { confirmText: '删除', danger: true };
    if (await confirm('删除动态', '确定删除这条动态吗？', answers)) onDeletePost(id);
  };
  return (
    <View style={styles.heading}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={author.name}
        style={styles.author}
        onPress={() => onUserPress(author.userId)}
      >
        <Avatar source={{ uri: author.avatar }} name={author.name} size={42} />
        <View style={styles.names}>
          <AppText variant="bodyMedium" numberOfLines={1}>
            {author.name}
          </AppText>
          {createdAt && <PostTime createdAt={createdAt} />}
        </View>
      </Pressable>
      {mine && (
        <IconButton icon="dots-horizontal" accessibilityLabel="删除动态" onPress={askToDelete} />
      )}
    </View>
  );
}

function PostTime({ createdAt }: { createdAt: number }) {
  const today = useToday();
  const date = toDateAndTime(createdAt);
  // The feed goes back for years.
  const isThisYear = date.slice(0, 4) === today.slice(0, 4);
  return (
    <AppText variant="caption" tone="tertiary">
      {isThisYear ? formatTime(createdAt, localTime(today).getTime()) : date}
    </AppText>
  );
}

interface CounterProps {
  label: string;
  icon: IconName;
  color?: string;
  count: number;
  isOn: boolean;
  onPress(): void;
}

function Counter({ label, icon, color, count, isOn, onPress }: CounterProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={count > 0 ? `${label} ${count}` : label}
      {...chosen(isOn)}
      style={({ pressed }) => [styles.counter, pressed && styles.pressed]}
      onPress={onPress}
    >
      <Icon name={icon} size={20} color={color ?? colors.icon.secondary} />
      <AppText variant="subhead" tone="secondary">
        {count || label}
      </AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: { gap: spacing.space2, padding: spacing.space4 },
    heading: { flexDirection: 'row', alignItems: 'center' },
    author: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
    names: { flex: 1 },
    actions: { flexDirection: 'row', gap: spacing.space2, marginVertical: -spacing.space1 },
    counter: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space1,
      minWidth: 68,
      minHeight: 44,
    },
    pressed: { opacity: 0.5 },
    echo: {
      paddingHorizontal: spacing.space3,
      paddingVertical: spacing.space1,
      borderRadius: radii.md,
      backgroundColor: colors.background.subtle,
    },
  });
