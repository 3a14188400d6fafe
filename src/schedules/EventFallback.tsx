import type { UseQueryResult } from '@tanstack/react-query';
import { RefusedError } from '../core/errors';
import { Empty, NetworkError, QueryFallback } from '../ui';

/** Why there is no event to show. */
export function EventFallback({ query }: { query: UseQueryResult }) {
  const { error, isFetching, refetch } = query;
  if (isFetching) return <QueryFallback query={query} />;
  if (!error || error instanceof RefusedError) return <Empty title="日程不存在或不可见" />;
  return <NetworkError buttonText="重试" onButtonPress={() => refetch()} />;
}
