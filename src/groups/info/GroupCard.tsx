import { useNavigation } from '@react-navigation/native';
import { Pressable, StyleSheet, View } from 'react-native';
import type { Group } from '../../im/groups/groupStore';
import { showAlert } from '../../platform/dialogs/alert';
import { clipboard } from '../../platform/sharing/clipboard';
import {
  AppText,
  type AppTheme,
  Avatar,
  IconButton,
  SettingsSection,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';

interface Props {
  group: Group;
  /** The user's own label for it. */
  tag: string;
  onPressName(): void;
}

export function GroupCard({ group: { id, groupName, avatar }, tag, onPressName }: Props) {
  const navigation = useNavigation();
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const copyId = () =>
    clipboard.setText(id).then(
      () => showAlert('已复制', `群号 ${id} 已复制到剪贴板`),
      () => showAlert('群号', id),
    );
  return (
    <SettingsSection>
      <View style={styles.card}>
        <Avatar isGroup source={{ uri: avatar }} name={groupName} size={60} />
        <View style={styles.texts}>
          <Pressable accessibilityRole="button" onPress={onPressName} style={styles.line}>
            <AppText variant="headline" numberOfLines={1} style={styles.cut}>
              {tag ? `${groupName}（${tag}）` : groupName}
            </AppText>
          </Pressable>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="复制群号"
            onPress={copyId}
            style={styles.line}
          >
            <AppText
              variant="caption"
              tone="tertiary"
              numberOfLines={1}
              style={styles.cut}
            >{`群号 ${id}`}</AppText>
            <Icon name="content-copy" size={14} color={colors.icon.secondary} />
          </Pressable>
        </View>
        <IconButton
          icon="qrcode"
          size={24}
          accessibilityLabel="二维码"
          onPress={() => navigation.navigate('GroupQrCode', { groupId: id })}
        />
      </View>
    </SettingsSection>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      padding: spacing.space4,
      paddingRight: spacing.space1,
    },
    texts: { flex: 1, marginLeft: spacing.space3 },
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing.space1, minHeight: 30 },
    cut: { flexShrink: 1 },
  });
