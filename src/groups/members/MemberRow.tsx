import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { type GroupMember, nameInGroup } from '../../im/groups/groups';
import type { GroupRole } from '../../im/groups/role';
import { isApplicationBotUser } from '../../im/people/bots';
import { AppText, type AppTheme, Avatar, CheckMark, Tag, useThemedStyles } from '../../ui';
import { useDescription } from '../../ui/accessibility';
import { openMenuByMouse, pressOnSpace } from '../../ui/keysAndMouse';

interface Props {
  member: GroupMember;
  groupRole: GroupRole;
  /** The user's own row can't be pressed. */
  isOwn: boolean;
  /** Makes the row a check box. */
  checked?: boolean;
  onPress(member: GroupMember): void;
  onLongPress?(member: GroupMember): void;
}

export const MemberRow = memo(function MemberRow(props: Props) {
  const { member, groupRole, isOwn, checked } = props;
  const onPress = () => props.onPress(member);
  const onLongPress = props.onLongPress && (() => props.onLongPress?.(member));
  const styles = useThemedStyles(createStyles);
  const name = nameInGroup(member);
  const isCheckbox = checked !== undefined;
  const marks = [
    groupRole !== 'member' && <Tag key="role" text={groupRole === 'owner' ? '群主' : '管理员'} />,
    isApplicationBotUser(member.userId, member.roleId) && (
      <Tag key="bot" text="应用机器人" tone="quiet" />
    ),
    isOwn && (
      <AppText key="own" variant="subhead" tone="tertiary">
        （我）
      </AppText>
    ),
  ];
  const described = useDescription(marks);
  return (
    <Pressable
      accessibilityRole={isCheckbox ? 'checkbox' : 'button'}
      accessibilityLabel={name}
      aria-checked={checked}
      {...described.of}
      disabled={isOwn}
      onPress={onPress}
      onLongPress={onLongPress}
      {...(onLongPress && openMenuByMouse(onLongPress))}
      {...(isCheckbox && pressOnSpace(onPress))}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Avatar circle source={{ uri: member.userAvatar }} name={name} size={44} />
      <View style={styles.texts}>
        <AppText variant="bodyMedium" numberOfLines={1} style={styles.name}>
          {name}
        </AppText>
        {described.of && (
          <View style={styles.marks} {...described.text}>
            {marks}
          </View>
        )}
      </View>
      {isCheckbox && <CheckMark checked={checked} />}
    </Pressable>
  );
});

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      minHeight: 60,
      paddingHorizontal: spacing.space4,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    texts: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    name: { flexShrink: 1 },
    marks: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
  });
