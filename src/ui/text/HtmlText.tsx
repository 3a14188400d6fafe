import { lazy, Suspense } from 'react';
import { LoadingSpinner } from '../states/Loading';
import type { HtmlProps } from './HtmlContent';

/** Few screens show HTML: its reader is fetched by the first that does. */
const HtmlContent = lazy(async () => ({ default: (await import('./HtmlContent')).HtmlContent }));

export function HtmlText(props: HtmlProps) {
  return (
    <Suspense fallback={<LoadingSpinner text="加载中..." />}>
      <HtmlContent {...props} />
    </Suspense>
  );
}
