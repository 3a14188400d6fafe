import { StyleSheet, View } from 'react-native';
import { type AppTheme, Empty, LoadingState, useThemedStyles } from '../../ui';

/** In place of a document: it is on its way, or why it did not come. */
export function NotOpenYet({ failure, onRetry }: { failure?: string; onRetry(): void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.place}>
      {failure ? (
        <Empty title={failure} buttonText="重试" onButtonPress={onRetry} />
      ) : (
        <LoadingState size="large" text="加载文档中..." />
      )}
    </View>
  );
}

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    place: { flex: 1, justifyContent: 'center', backgroundColor: colors.background.canvas },
  });
