import { ScrollView, StyleSheet } from 'react-native';
import { AppText } from '../text/AppText';
import { spacing } from '../theme/theme';

/** What was written elsewhere meanwhile and the next save would replace, a line for each field. */
export const Overwritten = ({ lines }: { lines: readonly string[] }) =>
  lines.length > 0 && (
    <ScrollView style={styles.lines}>
      <AppText variant="footnote" tone="secondary" selectable>
        {['以下内容已在别处修改，保存将以你填写的为准：', ...lines].join('\n')}
      </AppText>
    </ScrollView>
  );

const styles = StyleSheet.create({
  // A long text leaves the form its room.
  lines: { flexGrow: 0, maxHeight: 96, marginBottom: spacing.space2 },
});
