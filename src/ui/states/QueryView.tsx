import type { ReactElement, ReactNode } from 'react';
import { explain, isRefusal } from '../../core/errors';
import { Empty, NetworkError } from './Empty';
import { PageSpinner } from './PageSpinner';

interface QueryFallbackProps {
  query: { error: unknown; isFetching: boolean; refetch(): unknown };
  /** In place of the spinner. */
  loading?: ReactElement;
  /** A screen's own words for a failure. */
  failure?: {
    title?: string;
    /** In place of the server's reason. */
    description?: string;
    /** Where the server has given no reason. */
    otherwise: string;
  };
}

interface QueryViewProps<Data> extends QueryFallbackProps {
  query: QueryFallbackProps['query'] & { data: Data | undefined };
  children(data: Data): ReactNode;
}

/** What a query has brought, which stays when a later fetch fails; until then, why there is nothing. */
export function QueryView<Data>({ children, ...fallback }: QueryViewProps<Data>) {
  const { data } = fallback.query;
  return data === undefined ? <QueryFallback {...fallback} /> : children(data);
}

/** For a query without data: it is loading, was refused, or could not reach the server. */
export function QueryFallback({ query, loading, failure }: QueryFallbackProps) {
  const { error, isFetching } = query;
  if (!error || isFetching) {
    return loading ?? <PageSpinner text="加载中..." />;
  }
  const retry = () => void query.refetch();
  const refusal = isRefusal(error) ? explain(error, '内容不存在，或无权查看') : undefined;
  if (failure) {
    const { title = '加载失败', description = refusal ?? failure.otherwise } = failure;
    return (
      <Empty title={title} description={description} buttonText="重试" onButtonPress={retry} />
    );
  }
  if (!refusal) return <NetworkError onButtonPress={retry} />;
  return (
    <Empty title="加载失败" description={refusal} buttonText="重新加载" onButtonPress={retry} />
  );
}
