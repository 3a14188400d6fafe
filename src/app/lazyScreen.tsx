import { type ComponentType, useEffect, useState } from 'react';

interface Waiting {
  /** Set when the code could not be fetched. */
  error: unknown;
  retry(): void;
}

/**
 * A screen whose code is fetched when it opens, or before with `preload`. React's own lazy() would
 * hold the content back for 300 ms and leave an empty page when the fetch fails.
 */
export function lazyScreen<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  Wait: ComponentType<Waiting>,
) {
  let Loaded: ComponentType<Props> | undefined;
  const preload = async () => {
    Loaded ??= await load();
  };

  function Screen(props: Props) {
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
    return Loaded ? <Loaded {...props} /> : <Wait error={state.error} retry={fetchCode} />;
  }
  return Object.assign(Screen, { preload });
}
