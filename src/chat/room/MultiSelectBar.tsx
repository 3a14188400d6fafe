/** What the room shows while messages are being selected. */
import { Pressable, StyleSheet, View } from 'react-native';
import { useMessageStore } from '../../im/messages/messageStore';
import { AppText, type AppTheme, TextButton, useAppTheme, useThemedStyles } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import type { DisplayMessage } from '../displayMessage';
import type { Room } from '../roomContext';
import { SELECTION_ACTIONS } from './actions';
import { isSelectable, selectableBelow } from './messageRules';

/** Takes the place of the input. */
export function MultiSelectBar({ room }: { room: Room }) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const selectedIds = useMessageStore(state => state.selectedIds);
  const { exitMultiSelect } = useMessageStore.getState();
  // One that is taken back meanwhile has become a notice.
  const selected = room
    .getMessages()
    .filter(message => isSelectable(message) && selectedIds.includes(message.id));
  const isEmpty = selected.length === 0;
  return (
    <View style={styles.bar}>
      <View style={styles.row}>
        <AppText variant="subhead" aria-live="polite" style={styles.count}>
          已选择 {selected.length} 条
        </AppText>
        <TextButton title="取消" onPress={exitMultiSelect} />
      </View>
      <View style={styles.row}>
        {SELECTION_ACTIONS.map(({ label, icon, isDangerous, run }) => (
          <Pressable
            key={label}
            accessibilityRole="button"
            accessibilityLabel={label}
            disabled={isEmpty}
            onPress={() => run(selected, room)}
            style={({ pressed }) => [styles.action, (pressed || isEmpty) && styles.dimmed]}
          >
            <Icon name={icon} color={isDangerous ? colors.status.danger : undefined} />
            <AppText variant="caption" tone={isDangerous ? 'danger' : 'secondary'}>
              {label}
            </AppText>
          </Pressable>
        ))}
      </View>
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

const createStyles = ({ colors, edge, radii, shadows, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: { paddingHorizontal: spacing.space4 },
    row: { flexDirection: 'row', alignItems: 'center' },
    action: { flex: 1, alignItems: 'center', gap: spacing.space1, paddingVertical: spacing.space2 },
    dimmed: { opacity: 0.4 },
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
      ...edge,
      backgroundColor: colors.surface.primary,
      ...shadows.low,
    },
    pressedBelow: { backgroundColor: colors.background.selected },
  });
