import { ActivityIndicator, View } from 'react-native';
import { NetworkError, Screen, useAppTheme } from '../ui';

/** Stands for a screen whose code is on its way, or could not be fetched. */
export function WaitingScreen({ error, retry }: { error: unknown; retry(): void }) {
  const { colors } = useAppTheme();
  return (
    <Screen>
      {error ? (
        <NetworkError onButtonPress={retry} />
      ) : (
        <View style={{ flex: 1, justifyContent: 'center' }}>
          <ActivityIndicator color={colors.action.accent} />
        </View>
      )}
    </Screen>
  );
}
