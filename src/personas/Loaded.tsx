import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { explain } from '../core/errors';
import { Empty, LoadingSpinner } from '../ui';

interface Words {
  loading?: string;
  failure?: string;
}

/** Nothing can be edited or taken for empty before the server has answered. */
export function Loaded<Data>({
  query,
  children,
  ...words
}: Words & { query: UseQueryResult<Data>; children(data: Data): ReactNode }) {
  return query.data === undefined ? <NotLoaded query={query} {...words} /> : children(query.data);
}

export function NotLoaded({
  query,
  loading = '加载中...',
  failure = '请稍后重试',
}: Words & { query: UseQueryResult }) {
  if (!query.isError) return <LoadingSpinner text={loading} style={styles.fill} />;
  return (
    <Empty
      title="加载失败"
      description={explain(query.error, failure)}
      buttonText="重试"
      onButtonPress={() => void query.refetch()}
    />
  );
}

const styles = StyleSheet.create({ fill: { flexGrow: 1 } });
