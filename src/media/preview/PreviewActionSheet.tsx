import { useEffect } from 'react';
import { FlatList, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { ensureFriendsFresh } from '../../im/people/friendSync';
import { useFriendPeople } from '../../people/person';
import { showAlert } from '../../platform/dialogs/alert';
import { dialogsSettled } from '../../platform/dialogs/turns';
import {
  AppText,
  type AppTheme,
  Avatar,
  BottomSheet,
  Button,
  Divider,
  ListRow,
  sidewaysStrip,
  useThemedStyles,
} from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import {
  addFavorite,
  forwardThroughPicker,
  forwardToFriend,
  openWithOtherApp,
  recognizeQRCode,
  saveToLibrary,
} from './previewActions';
import type { MediaPreviewItem } from './previewItem';

interface Props {
  visible: boolean;
  item: MediaPreviewItem;
  onClose(): void;
  closePreview(): void;
  onLocate: (() => void) | undefined;
}

export function PreviewActionSheet({ visible, item, onClose, closePreview, onLocate }: Props) {
  const styles = useThemedStyles(createStyles);
  const friends = useFriendPeople();
  const hasFriends = friends.length > 0;
  useEffect(() => {
    if (!hasFriends) void ensureFriendsFresh();
  }, [hasFriends]);

  /** The preview may go next, and an iPhone can't take it away from under this sheet. */
  const closingFirst = (act: () => unknown) => async () => {
    onClose();
    await dialogsSettled();
    act();
  };
  const locate = onLocate
    ? closingFirst(() => {
        closePreview();
        onLocate();
      })
    : () => showAlert('暂不可定位', '该预览缺少来源消息信息');

  return (
    <BottomSheet visible={visible} title="转发给" onClose={onClose}>
      <ScrollView>
        <FlatList
          {...sidewaysStrip}
          data={friends}
          keyExtractor={({ userId }) => userId}
          style={styles.friends}
          contentContainerStyle={styles.friendRow}
          renderItem={({ item: friend }) => (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`转发给${friend.name}`}
              onPress={closingFirst(() => forwardToFriend(item, friend))}
              style={({ pressed }) => [styles.cell, styles.friend, pressed && styles.pressed]}
            >
              <Avatar source={{ uri: friend.avatar }} name={friend.name} size={48} />
              <AppText variant="caption" tone="secondary" numberOfLines={1}>
                {friend.name}
              </AppText>
            </Pressable>
          )}
        />
        <Divider />
        <View style={styles.grid}>
          <Action
            icon="share-outline"
            label="转发给朋友"
            onPress={closingFirst(() => forwardThroughPicker(item, closePreview))}
          />
          <Action
            icon="star-outline"
            label="收藏"
            onPress={closingFirst(() => addFavorite(item))}
          />
          <Action
            icon="open-in-new"
            label="用其他应用打开"
            onPress={closingFirst(() => openWithOtherApp(item, closePreview))}
          />
          <Action
            icon="download"
            label={item.type === 'image' ? '保存图片' : '保存视频'}
            onPress={closingFirst(() => saveToLibrary(item))}
          />
          <Action icon="message-text-outline" label="定位到聊天位置" onPress={locate} />
        </View>
        <Divider />
        {item.type === 'image' && (
          <ListRow
            title="识别图中二维码"
            leading={<Icon name="qrcode" />}
            onPress={closingFirst(() => recognizeQRCode(item, closePreview))}
          />
        )}
        <View style={styles.cancel}>
          <Button title="取消" type="secondary" onPress={onClose} />
        </View>
      </ScrollView>
    </BottomSheet>
  );
}

function Action({ icon, label, onPress }: { icon: IconName; label: string; onPress(): void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.cell, styles.action, pressed && styles.pressed]}
    >
      <View style={styles.tile}>
        <Icon name={icon} />
      </View>
      <AppText variant="caption" tone="secondary">
        {label}
      </AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    friends: { flexGrow: 0 },
    friendRow: { paddingHorizontal: spacing.space1, paddingBottom: spacing.space2 },
    cell: { alignItems: 'center', gap: spacing.space1, paddingVertical: spacing.space2 },
    friend: { width: 72, paddingHorizontal: spacing.space1 },
    grid: { flexDirection: 'row', flexWrap: 'wrap', padding: spacing.space2 },
    action: { width: '33.3%' },
    tile: {
      padding: spacing.space3,
      borderRadius: radii.lg,
      backgroundColor: colors.background.selected,
    },
    pressed: { opacity: 0.6 },
    cancel: { padding: spacing.space4 },
  });
