import { type ComponentType, useEffect, useState } from 'react';
import { LoadingSpinner, NetworkError, Screen } from '../ui';

/**
 * A screen whose code is fetched when it opens, or before with `preload`. React's own lazy() would
 * hold the content back for 300 ms and leave an empty page when the fetch fails.
 */
export function lazyScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let Loaded: ComponentType<Props> | undefined;
  const preload = async () => {
    Loaded ??= await load();
  };

  // biome-ignore lint/correctness/noComponentHookFactories: one for each screen, made at the start
  function LazyScreen(props: Props) {
    const [state, setState] = useState<{ error?: unknown }>({});
    const fetchCode = () => {
      setState({});
      preload().then(
        () => setState({}),
        error => setState({ error }),
      );
    };
    // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens
    useEffect(() => {
      if (!Loaded) fetchCode();
    }, []);
    return Loaded ? <Loaded {...props} /> : <WaitingScreen error={state.error} retry={fetchCode} />;
  }
  return Object.assign(LazyScreen, { preload });
}

/** `error` is set when the code could not be fetched. */
function WaitingScreen({ error, retry }: { error: unknown; retry(): void }) {
  return (
    <Screen>
      {error ? <NetworkError onButtonPress={retry} /> : <LoadingSpinner style={{ flex: 1 }} />}
    </Screen>
  );
}
