import type { ReactNode } from 'react';
import { PageSpinner, QueryView } from '../../ui';

interface Props<Data> {
  query: { data: Data | undefined; error: unknown; isFetching: boolean; refetch(): unknown };
  failure?: string;
  /** In place of the server's reason. */
  description?: string;
  children(data: Data): ReactNode;
}

/** How the administration words a failed load; without a title it is "加载失败". */
export const loadFailure = (title?: string) => ({ title, otherwise: '请检查网络后重试' });

/** Nothing can be changed, and so nothing overwritten, before it is known what is stored. */
export function Loaded<Data>({ failure, description, ...view }: Props<Data>) {
  return (
    <QueryView
      {...view}
      loading={<PageSpinner size="large" />}
      failure={{ ...loadFailure(failure), description }}
    />
  );
}
