import { StyleSheet, View } from 'react-native';
import { Said } from '../accessibility';
import { Button } from '../controls/Button';
import { AppText } from '../text/AppText';
import { spacing } from '../theme/theme';
import { ActionBar } from './ActionBar';
import { Overwritten } from './Overwritten';

interface SaveBarProps {
  title: string;
  accessibilityLabel?: string;
  error: string;
  overwritten?: readonly string[];
  isSaving: boolean;
  onSave(): void;
}

/** Below a long form: its button, and why it was not saved, in sight wherever the form is scrolled. */
export function SaveBar(props: SaveBarProps) {
  const { error, overwritten = [], isSaving, onSave, ...names } = props;
  return (
    <ActionBar>
      <View aria-live="polite">
        {!!error && (
          <AppText variant="footnote" tone="danger" style={styles.error}>
            {error}
          </AppText>
        )}
        <Said words={error} />
        <Overwritten lines={overwritten} />
        <Button size="large" {...names} loading={isSaving} onPress={onSave} />
      </View>
    </ActionBar>
  );
}

const styles = StyleSheet.create({ error: { marginBottom: spacing.space2 } });
