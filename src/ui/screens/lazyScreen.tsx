import { type ComponentType, useEffect, useState } from 'react';
import { NetworkError } from '../states/Empty';
import { PageSpinner } from '../states/PageSpinner';
import { Screen } from './Screen';
import { type Page, ScreenBoundary } from './ScreenBoundary';

/**
 * A screen in an error boundary, whose code is fetched when it opens, or before with `preload`.
 * React's own lazy() would hold the content back for 300 ms and leave an empty page when the fetch
 * fails.
 */
export function lazyScreen<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  Page: Page = Screen,
) {
  let Loaded: ComponentType<Props> | undefined;
  const preload = async () => {
    Loaded ??= await load();
  };

  function LazyScreen(props: Props) {
    const [state, setState] = useState(() => ({ Shown: Loaded, hasFailed: false }));
    const fetchCode = () => {
      setState({ Shown: undefined, hasFailed: false });
      preload().then(
        () => setState({ Shown: Loaded, hasFailed: false }),
        () => setState({ Shown: undefined, hasFailed: true }),
      );
    };
    const { Shown, hasFailed } = state;
    // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens
    useEffect(() => {
      if (!Shown) fetchCode();
    }, []);

    if (Shown) {
      return (
        <ScreenBoundary page={Page}>
          <Shown {...props} />
        </ScreenBoundary>
      );
    }
    return <Page>{hasFailed ? <NetworkError onButtonPress={fetchCode} /> : <PageSpinner />}</Page>;
  }
  return Object.assign(LazyScreen, { preload });
}
