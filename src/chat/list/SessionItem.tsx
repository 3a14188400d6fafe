import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { withEmojiCharacters } from '../../core/messages/content';
import { EmojiText } from '../../media/emoji/EmojiText';
import type { SessionRow } from '../../storage';
import { AppText, type AppTheme, Avatar, choose, startOf, Tag, useThemedStyles } from '../../ui';
import { useDescription } from '../../ui/accessibility';
import { Icon } from '../../ui/icons/Icon';
import { openMenuByMouse } from '../../ui/keysAndMouse';
import { countText } from '../../ui/lists/Badge';
import { type RowAction, SwipeableRow } from './SwipeableRow';

interface Props {
  session: SessionRow;
  name: string;
  avatar: string;
  /** With a bot of one of the company's applications. */
  isApplication: boolean;
  /** Of the last message. "昨天" comes with the list's next draw, not with a change of the record. */
  time: string;
  /** Behind a swipe and a long press. */
  actionsOf(session: SessionRow): RowAction[];
  onOpen(session: SessionRow, name: string): void;
  onSwipe(isSwiping: boolean): void;
}

/** Drawn again only when what it shows changes: the callbacks stay the same. */
export const SessionItem = memo(function SessionItem(props: Props) {
  const { session, actionsOf, onSwipe } = props;
  const actions = actionsOf(session);
  return (
    <SwipeableRow actions={actions} onSwipe={onSwipe}>
      <Content {...props} actions={actions} />
    </SwipeableRow>
  );
});

function Content({
  session,
  name,
  avatar,
  isApplication,
  time,
  actions,
  onOpen,
}: Props & { actions: RowAction[] }) {
  const styles = useThemedStyles(createStyles);
  const isPinned = session.is_top === 1;
  const isMuted = session.mute === 1;
  const showActions = () => showMenu(name, actions);
  const content = startOf(session.content ?? '');
  const lastMessage = withEmojiCharacters(content);
  const summary = [
    session.unread_num > 0 && `${session.unread_num}条未读`,
    lastMessage,
    time,
    isPinned && '置顶',
    isMuted && '免打扰',
  ]
    .filter(Boolean)
    .join('，');
  const described = useDescription(summary);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${name}会话`}
      {...described.of}
      onPress={() => onOpen(session, name)}
      onLongPress={showActions}
      {...openMenuByMouse(showActions)}
      style={({ pressed }) => [styles.row, isPinned && styles.pinned, pressed && styles.pressed]}
    >
      <View>
        <Avatar source={{ uri: avatar }} name={name} size={56} isGroup={session.type === 1} />
        <UnreadBadge count={session.unread_num} isMuted={isMuted} />
      </View>
      <View style={styles.texts}>
        <View style={styles.line}>
          {isPinned && <Icon name="pin" size={14} color={styles.mark.color} />}
          <AppText variant="bodyMedium" numberOfLines={1} style={styles.name}>
            {name}
          </AppText>
          {isApplication && <Tag text="应用" />}
          {isMuted && <Icon name="bell-off-outline" size={14} color={styles.mark.color} />}
          <AppText variant="subhead" tone="tertiary" style={styles.time}>
            {time}
          </AppText>
        </View>
        <AppText
          variant="subhead"
          tone="tertiary"
          numberOfLines={1}
          style={styles.preview}
          accessibilityLabel={summary}
          {...described.text}
        >
          <EmojiText text={content} size={18} />
        </AppText>
      </View>
    </Pressable>
  );
}

async function showMenu(name: string, actions: readonly RowAction[]): Promise<void> {
  const choices = actions.map(({ label, tone, onPress }) => ({
    value: onPress,
    label,
    danger: tone === 'danger',
  }));
  const run = await choose(name || '会话', choices, '选择操作');
  run?.();
}

function UnreadBadge({ count, isMuted }: { count: number; isMuted: boolean }) {
  const styles = useThemedStyles(createStyles);
  if (count <= 0) return null;
  if (isMuted) return <View style={styles.dot} />;
  return (
    <View style={styles.badge}>
      <AppText variant="caption" tone="inverse" style={styles.count}>
        {countText(count)}
      </AppText>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      minHeight: 80,
      paddingHorizontal: spacing.space3,
      paddingVertical: spacing.space2,
      backgroundColor: colors.surface.primary,
      // Outside of the row the focus would not be seen.
      outlineOffset: -2,
    },
    pinned: { backgroundColor: colors.background.subtle },
    pressed: { backgroundColor: colors.background.selected },
    texts: { flex: 1, gap: 2 },
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing.space1 },
    name: { flexShrink: 1, fontSize: 18, lineHeight: 25 },
    preview: { fontSize: 16, lineHeight: 22 },
    time: { marginLeft: 'auto', paddingLeft: spacing.space2 },
    mark: { color: colors.icon.secondary },
    badge: {
      position: 'absolute',
      top: -5,
      right: -5,
      minWidth: 24,
      minHeight: 24,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 5,
      borderWidth: 2,
      borderColor: colors.surface.primary,
      borderRadius: radii.full,
      backgroundColor: colors.status.danger,
    },
    count: { fontSize: 13, lineHeight: 16, fontWeight: '600' },
    dot: {
      position: 'absolute',
      top: -5,
      right: -5,
      width: 14,
      height: 14,
      borderWidth: 2,
      borderColor: colors.surface.primary,
      borderRadius: radii.full,
      backgroundColor: colors.status.danger,
    },
  });
