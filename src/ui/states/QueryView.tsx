import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactElement, ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { RefusedError } from '../../core/errors';
import { Empty, NetworkError } from './Empty';
import { LoadingSpinner } from './Loading';

interface QueryViewProps<Data> {
  query: UseQueryResult<Data>;
  /** In place of the spinner. */
  loading?: ReactElement;
  children(data: Data): ReactNode;
}

/** What a query has brought, which stays when a later fetch fails; until then, why there is nothing. */
export function QueryView<Data>({ query, loading, children }: QueryViewProps<Data>) {
  if (query.data === undefined) return <QueryFallback query={query} loading={loading} />;
  return children(query.data);
}

interface QueryFallbackProps {
  query: { error: unknown; isFetching: boolean; refetch(): unknown };
  loading?: ReactElement;
}

/** For a query without data: it is loading, was refused, or could not reach the server. */
export function QueryFallback({ query, loading }: QueryFallbackProps) {
  const { error, isFetching } = query;
  if (!error || isFetching) {
    return loading ?? <LoadingSpinner text="加载中..." style={styles.fill} />;
  }
  const retry = () => void query.refetch();
  if (!(error instanceof RefusedError)) return <NetworkError onButtonPress={retry} />;
  return (
    <Empty
      title="加载失败"
      description={error.message}
      buttonText="重新加载"
      onButtonPress={retry}
    />
  );
}

const styles = StyleSheet.create({ fill: { flexGrow: 1, minHeight: 120 } });
