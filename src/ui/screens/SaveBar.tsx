import { StyleSheet, View } from 'react-native';
import { Button } from '../controls/Button';
import { AppText } from '../text/AppText';
import { spacing } from '../theme/theme';
import { ActionBar } from './ActionBar';

interface SaveBarProps {
  title: string;
  accessibilityLabel?: string;
  error: string;
  isSaving: boolean;
  onSave(): void;
}

/** Below a long form: its button, and why it was not saved, in sight wherever the form is scrolled. */
export function SaveBar({ error, isSaving, onSave, ...names }: SaveBarProps) {
  return (
    <ActionBar>
      <View aria-live="polite">
        {!!error && (
          <AppText variant="footnote" tone="danger" style={styles.error}>
            {error}
          </AppText>
        )}
        <Button size="large" {...names} loading={isSaving} onPress={onSave} />
      </View>
    </ActionBar>
  );
}

const styles = StyleSheet.create({ error: { marginBottom: spacing.space2 } });
