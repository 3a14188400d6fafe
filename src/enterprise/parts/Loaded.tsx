import type { ReactNode } from 'react';
import { explain } from '../../core/errors';
import { Empty, LoadingState } from '../../ui';

interface Props<Data> {
  query: { data: Data | undefined; error: unknown; isFetching: boolean; refetch(): unknown };
  failure?: string;
  /** In place of the server's reason. */
  description?: string;
  children(data: Data): ReactNode;
}

/** Nothing can be changed, and so nothing overwritten, before it is known what is stored. */
export function Loaded<Data>({ query, failure = '加载失败', description, children }: Props<Data>) {
  if (query.data !== undefined) return children(query.data);
  if (!query.error || query.isFetching) return <LoadingState size="large" style={{ flex: 1 }} />;
  return (
    <Empty
      title={failure}
      description={description ?? explain(query.error, '请检查网络后重试')}
      buttonText="重试"
      onButtonPress={() => query.refetch()}
    />
  );
}
