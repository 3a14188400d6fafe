import { StyleSheet, View } from 'react-native';
import { ActionBar, AppText, type AppTheme, Button, useThemedStyles } from '../ui';
import { useWaitingNote } from './useWaitingNote';

interface Props {
  /** Of the conversations that are ticked. */
  count: number;
  /** What will be sent, in one line. */
  detail?: string;
  label: string;
  isBusy: boolean;
  onSend(): void;
}

/** Below a list in which the receivers of something are ticked. */
export function SendToBar({ count, detail, label, isBusy, onSend }: Props) {
  const styles = useThemedStyles(createStyles);
  const note = useWaitingNote(isBusy);
  return (
    <ActionBar>
      <View style={styles.row}>
        <View style={styles.texts}>
          <AppText variant="bodyMedium" aria-live="polite">
            {note ?? (count > 0 ? `已选 ${count} 个会话` : '未选择会话')}
          </AppText>
          {!!detail && (
            <AppText variant="footnote" tone="tertiary" numberOfLines={1}>
              {detail}
            </AppText>
          )}
        </View>
        <Button
          title={isBusy ? '发送中...' : label}
          disabled={count === 0}
          loading={isBusy}
          onPress={onSend}
        />
      </View>
    </ActionBar>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
    texts: { flex: 1 },
  });
