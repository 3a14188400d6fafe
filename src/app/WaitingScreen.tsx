import { LoadingSpinner, NetworkError, Screen } from '../ui';

/** Stands for a screen whose code is on its way, or could not be fetched. */
export function WaitingScreen({ error, retry }: { error: unknown; retry(): void }) {
  return (
    <Screen>
      {error ? <NetworkError onButtonPress={retry} /> : <LoadingSpinner style={{ flex: 1 }} />}
    </Screen>
  );
}
