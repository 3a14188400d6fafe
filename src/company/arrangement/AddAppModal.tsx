import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet } from 'react-native';
import type { TenantApp } from '../../im/organizations/records';
import {
  Answers,
  AppModal,
  AppText,
  type AppTheme,
  CheckMark,
  Empty,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { pressOnSpace } from '../../ui/keysAndMouse';

interface ChoiceProps {
  availableApps: readonly TenantApp[];
  selectedAppIds: readonly string[];
  /** In the order in which they were ticked. */
  onConfirm(ids: readonly string[]): void;
  onCancel(): void;
}

/** Begins anew each time it opens. */
export function AddAppModal({ visible, ...choice }: ChoiceProps & { visible: boolean }) {
  return (
    <AppModal visible={visible} title="选择应用" onClose={choice.onCancel}>
      <Choice {...choice} />
    </AppModal>
  );
}

function Choice({ availableApps, selectedAppIds, onConfirm, onCancel }: ChoiceProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const [ids, setIds] = useState(selectedAppIds);
  return (
    <>
      <ScrollView style={styles.list}>
        {availableApps.length === 0 && <Empty title="暂无应用" imageSize={64} />}
        {availableApps.map(({ id, name }) => {
          const isTicked = ids.includes(id);
          const toggle = () => setIds(isTicked ? ids.filter(other => other !== id) : [...ids, id]);
          return (
            <Pressable
              key={id}
              accessibilityRole="checkbox"
              accessibilityLabel={name}
              aria-checked={isTicked}
              onPress={toggle}
              {...pressOnSpace(toggle)}
              style={styles.row}
            >
              <Icon name="view-grid-outline" color={colors.action.accent} />
              <AppText numberOfLines={1} style={styles.fill}>
                {name}
              </AppText>
              <CheckMark checked={isTicked} />
            </Pressable>
          );
        })}
      </ScrollView>
      <Answers onConfirm={() => onConfirm(ids)} onCancel={onCancel} />
    </>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    list: { maxHeight: 300 },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      // The list ends in the middle of a row, which shows that it goes on.
      minHeight: 46,
      outlineOffset: -2,
    },
    fill: { flex: 1, minWidth: 0 },
  });
