import type { UseQueryResult } from '@tanstack/react-query';
import { isRefusal } from '../core/errors';
import { Empty, NetworkError, QueryFallback } from '../ui';

/** Why there is no event to show. */
export function EventFallback({ query }: { query: UseQueryResult }) {
  const { error, isFetching, refetch } = query;
  if (isFetching) return <QueryFallback query={query} />;
  if (!error || isRefusal(error)) return <Empty title="日程不存在或不可见" />;
  return <NetworkError buttonText="重试" onButtonPress={() => refetch()} />;
}
