import { ScrollView, StyleSheet, View } from 'react-native';
import { Button } from '../controls/Button';
import { AppText } from '../text/AppText';
import { spacing } from '../theme/theme';
import { ActionBar } from './ActionBar';

interface SaveBarProps {
  title: string;
  accessibilityLabel?: string;
  error: string;
  /** What somebody else has written meanwhile and this save would replace, a line for each field. */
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
        {overwritten.length > 0 && (
          <ScrollView style={styles.overwritten}>
            <AppText variant="footnote" tone="secondary" selectable>
              {['对方也改了以下内容，再次保存将以你填写的为准：', ...overwritten].join('\n')}
            </AppText>
          </ScrollView>
        )}
        <Button size="large" {...names} loading={isSaving} onPress={onSave} />
      </View>
    </ActionBar>
  );
}

const styles = StyleSheet.create({
  error: { marginBottom: spacing.space2 },
  // A long text leaves the form its room.
  overwritten: { flexGrow: 0, maxHeight: 96, marginBottom: spacing.space2 },
});
