/** What the room shows while messages are being selected. */
import { Pressable, StyleSheet, View } from 'react-native';
import { logError } from '../../core/log';
import { useMessageStore } from '../../im/messages/messageStore';
import { showAlert } from '../../platform/screen/alert';
import { AppText, type AppTheme, Button, useThemedStyles } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import type { MessageOperations } from '../controller/openConversation';
import type { DisplayMessage } from '../displayMessage';
import { selectableBelow } from './messageActions';

/** Takes the place of the input. */
export function MultiSelectBar({ remove }: Pick<MessageOperations, 'remove'>) {
  const styles = useThemedStyles(createStyles);
  const selectedIds = useMessageStore(state => state.selectedIds);
  const { exitMultiSelect } = useMessageStore.getState();

  const deleteSelected = async () => {
    try {
      await remove(selectedIds);
      exitMultiSelect();
    } catch (error) {
      logError('[ChatRoom] deleteSelected error:', error);
    }
  };
  const askToDelete = () =>
    showAlert('删除消息', `确定要删除选中的 ${selectedIds.length} 条消息吗？`, [
      { text: '取消', style: 'cancel' },
      { text: '删除', style: 'destructive', onPress: deleteSelected },
    ]);

  return (
    <View style={styles.bar}>
      <AppText variant="subhead" aria-live="polite" style={styles.count}>
        已选择 {selectedIds.length} 条
      </AppText>
      <Button title="取消" type="ghost" size="small" onPress={exitMultiSelect} />
      <Button
        title="删除"
        type="danger"
        size="small"
        disabled={selectedIds.length === 0}
        onPress={askToDelete}
      />
    </View>
  );
}

/** Above the list. Not there when it would add nothing. */
export function SelectBelowButton({ messages }: { messages: readonly DisplayMessage[] }) {
  const styles = useThemedStyles(createStyles);
  const selectedIds = useMessageStore(state => state.selectedIds);
  const below = selectableBelow(messages, selectedIds);
  if (below.length === 0) return null;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => useMessageStore.getState().selectMultiple(below)}
      style={({ pressed }) => [styles.below, pressed && styles.pressedBelow]}
    >
      <Icon name="chevron-down" size={18} />
      <AppText variant="footnote">选择以下</AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, shadows, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      paddingHorizontal: spacing.space4,
    },
    count: { flex: 1 },
    below: {
      position: 'absolute',
      top: spacing.space3,
      right: spacing.space3,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space1,
      minHeight: 36,
      paddingHorizontal: spacing.space3,
      borderRadius: radii.full,
      backgroundColor: colors.surface.primary,
      ...shadows.low,
    },
    pressedBelow: { backgroundColor: colors.background.selected },
  });
