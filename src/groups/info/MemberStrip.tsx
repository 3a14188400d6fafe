import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { Pressable, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { ownUserId } from '../../auth/ownUser';
import { type Group, type GroupMember, nameInGroup } from '../../im/groups/groups';
import {
  AppText,
  type AppTheme,
  Avatar,
  ListRow,
  SettingsRow,
  SettingsSection,
  sidewaysStrip,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { spacing } from '../../ui/theme/theme';

const SHOWN = 10;
const NARROWEST_TILE = 50;

/** A whole number of tiles fills the row: none is cut where the members go on. */
function useTileWidth(): number {
  const room = useWindowDimensions().width - 2 * (spacing.space4 + spacing.space3);
  return room / Math.floor(room / NARROWEST_TILE);
}

interface Props {
  group: Group;
  members: readonly GroupMember[];
  /** Given when the members could not be had. An administrator's rows wait for them too. */
  onRetry?(): void;
}

export function MemberStrip({ group, members, onRetry }: Props) {
  const navigation = useNavigation();
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const groupId = group.id;
  const invite = () =>
    navigation.navigate('GroupMemberPicker', {
      mode: 'invite',
      groupId,
      existingMemberIds: members.map(({ userId }) => userId),
    });
  const sign = (name: 'plus' | 'minus') => (
    <View style={styles.sign}>
      <Icon name={name} color={colors.icon.secondary} />
    </View>
  );
  return (
    <SettingsSection>
      <SettingsRow
        label={`群成员 (${members.length || (group.memberCount ?? 0)})`}
        onPress={() => navigation.navigate('GroupMembers', { groupId, mode: 'view' })}
      />
      {onRetry && (
        <ListRow title="加载群成员失败" subtitle="点击重试" showChevron={false} onPress={onRetry} />
      )}
      <View style={styles.strip}>
        <ScrollView {...sidewaysStrip} style={styles.members}>
          {members.slice(0, SHOWN).map(member => {
            const { userId, userAvatar } = member;
            const open = () => navigation.navigate('UserProfile', { userId });
            return (
              <Tile
                key={userId}
                label={nameInGroup(member)}
                onPress={userId === ownUserId() ? undefined : open}
              >
                <Avatar source={{ uri: userAvatar }} name={nameInGroup(member)} size={44} />
              </Tile>
            );
          })}
        </ScrollView>
        <Tile label="邀请" onPress={invite}>
          {sign('plus')}
        </Tile>
        <Tile
          label="移除"
          onPress={() => navigation.navigate('GroupMembers', { groupId, mode: 'remove' })}
        >
          {sign('minus')}
        </Tile>
      </View>
    </SettingsSection>
  );
}

function Tile({
  label,
  onPress,
  children,
}: {
  label: string;
  onPress?(): void;
  children: ReactNode;
}) {
  const styles = useThemedStyles(createStyles);
  const width = useTileWidth();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.tile, { width }, pressed && styles.pressed]}
    >
      {children}
      <AppText variant="caption" tone="secondary" numberOfLines={1}>
        {label}
      </AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    strip: {
      flexDirection: 'row',
      paddingHorizontal: spacing.space3,
      paddingBottom: spacing.space3,
    },
    // Only they scroll: the two signs stay in sight, however many there are.
    members: { flexGrow: 0, flexShrink: 1 },
    tile: {
      alignItems: 'center',
      gap: spacing.space1,
      paddingVertical: 2,
      borderRadius: radii.md,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    sign: {
      width: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderStyle: 'dashed',
      borderColor: colors.border.strong,
      borderRadius: radii.md,
    },
  });
