import type { ComponentProps } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { formatTimeLabel } from '../../core/time/timeLabel';
import { Avatar } from '../lists/Avatar';
import { Badge } from '../lists/Badge';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

export interface ContactItemData {
  name: string;
  avatar?: string;
  status?: ComponentProps<typeof Avatar>['status'];
  isGroup: boolean;
  groupMemberCount?: number;
  lastMessage?: string;
  lastMessageTime?: string | number;
  unreadCount?: number;
}

interface ContactItemProps {
  contact: ContactItemData;
  /** With its time. */
  showLastMessage?: boolean;
  showUnreadBadge?: boolean;
  onPress?(contact: ContactItemData): void;
  onLongPress?(contact: ContactItemData): void;
  style?: StyleProp<ViewStyle>;
}

/** The row of a person or a group, or of the conversation with them. */
export function ContactItem({
  contact,
  showLastMessage = false,
  showUnreadBadge = false,
  onPress,
  onLongPress,
  style,
}: ContactItemProps) {
  const styles = useThemedStyles(createStyles);
  const { name, avatar, status, isGroup, groupMemberCount, lastMessage } = contact;
  const members = isGroup && groupMemberCount ? `${groupMemberCount}人` : '';
  const subtitle = (showLastMessage && lastMessage) || members;
  const time = showLastMessage ? formatTimeLabel(contact.lastMessageTime ?? null) : '';
  const unread = (showUnreadBadge && contact.unreadCount) || 0;
  const isButton = Boolean(onPress ?? onLongPress);
  return (
    <Pressable
      accessibilityRole={isButton ? 'button' : undefined}
      accessibilityLabel={name}
      tabIndex={isButton ? 0 : -1}
      onPress={() => onPress?.(contact)}
      onLongPress={onLongPress && (() => onLongPress(contact))}
      style={({ pressed }) => [styles.row, pressed && isButton && styles.pressed, style]}
    >
      <Avatar source={{ uri: avatar }} name={name} size={44} status={status} isGroup={isGroup} />
      <View style={styles.fill}>
        <View style={styles.line}>
          <AppText variant="bodyMedium" numberOfLines={1} style={styles.fill}>
            {name}
            {isGroup && (
              <AppText variant="subhead" tone="tertiary">
                {'  群组'}
              </AppText>
            )}
          </AppText>
          {time !== '' && (
            <AppText variant="caption" tone="tertiary">
              {time}
            </AppText>
          )}
        </View>
        {(subtitle !== '' || unread > 0) && (
          <View style={styles.line}>
            <AppText variant="subhead" tone="tertiary" numberOfLines={1} style={styles.fill}>
              {subtitle}
            </AppText>
            {unread > 0 && <Badge value={unread} />}
          </View>
        )}
      </View>
    </Pressable>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      minHeight: 60,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space2,
      backgroundColor: colors.surface.primary,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    fill: { flex: 1 },
  });
