import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Button } from '../controls/Button';
import { spacing } from '../theme/theme';

interface AnswersProps {
  confirmText?: string;
  /** Of the button that confirms. */
  disabled?: boolean;
  loading?: boolean;
  style?: StyleProp<ViewStyle>;
  onConfirm(): void;
  onCancel(): void;
}

/** The two buttons that end a dialog or a sheet. */
export function Answers({
  confirmText = '确定',
  style,
  onConfirm,
  onCancel,
  ...state
}: AnswersProps) {
  return (
    <View style={[styles.row, style]}>
      <Button type="secondary" title="取消" containerStyle={styles.half} onPress={onCancel} />
      <Button title={confirmText} containerStyle={styles.half} onPress={onConfirm} {...state} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: spacing.space3, paddingTop: spacing.space4 },
  half: { flex: 1, minWidth: 0 },
});
