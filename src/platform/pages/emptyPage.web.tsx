import { useEffect, useEffectEvent } from 'react';
import type { EmptyPageProps } from './emptyPage.types';

/**
 * Most pages' data go with the frame that shows them. Only where a browser knows no such frames do
 * pages of the app's own address leave theirs beside the app's.
 */
export function EmptyPage({ origin, script, onDone }: EmptyPageProps) {
  const isOwn = origin === location.origin;
  const skip = useEffectEvent(() => isOwn || onDone());
  useEffect(() => void skip(), []);
  if (!isOwn) return null;
  return (
    <iframe hidden title="清理" srcDoc={`<script>${script}</script>`} onLoad={() => onDone()} />
  );
}
