import { lazy, Suspense, useEffect, useState } from 'react';
import { StorageUtils } from '../../core/device/keyValue';
import { forgetScript } from './credentials';

const EmptyPage = lazy(() =>
  import('../../platform/pages/emptyPage').then(
    page => ({ default: page.EmptyPage }),
    // Nobody must be kept from signing in: it is tried again after the next start.
    () => ({ default: () => <></> }),
  ),
);

/** Where pages have been given a person's credentials, which stay in the web view's storage. */
const GIVEN = 'pages-with-credentials';

const givenOrigins = async () => (await StorageUtils.getObject<string[]>(GIVEN)) ?? [];

export async function noteCredentials(url: string): Promise<void> {
  const { origin } = new URL(url);
  const origins = await givenOrigins();
  if (!origins.includes(origin)) await StorageUtils.setObject(GIVEN, [...origins, origin]);
}

/** Shows nothing. While nobody is signed in, it takes back what the last person's pages were given. */
export function ForgetCredentials() {
  const [origins, setOrigins] = useState<readonly string[]>([]);
  useEffect(() => void givenOrigins().then(setOrigins), []);
  const [origin, ...others] = origins;
  if (!origin) return null;
  const goOn = () => {
    setOrigins(others);
    void StorageUtils.setObject(GIVEN, others);
  };
  return (
    <Suspense>
      <EmptyPage key={origin} origin={origin} script={forgetScript} onDone={goOn} />
    </Suspense>
  );
}
