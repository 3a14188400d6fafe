import { StyleSheet } from 'react-native';
import { AppText } from '../../ui';
import { spacing } from '../../ui/theme/theme';

/** A line of explanation above or below a list. */
export function Hint({ text }: { text: string }) {
  return (
    <AppText variant="subhead" tone="tertiary" style={styles.hint}>
      {text}
    </AppText>
  );
}

const styles = StyleSheet.create({
  hint: { paddingHorizontal: spacing.space4, paddingVertical: spacing.space3 },
});
