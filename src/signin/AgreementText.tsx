import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { articleQuery } from '../auth/articleApi';
import { logError } from '../core/log';
import { queryClient } from '../core/query/queryClient';
import { AppText, LoadFailure, LoadingState } from '../ui';
import { HtmlText } from '../ui/text/HtmlText';

export function AgreementText({ id, onTitle }: { id: number; onTitle(title?: string): void }) {
  const query = { ...articleQuery(id, { skipAuth: true }), retry: false };
  const { data, error, isFetching, refetch } = useQuery(query, queryClient);
  useEffect(() => onTitle(data?.title), [data?.title, onTitle]);
  useEffect(() => {
    if (error) logError('获取协议失败:', error);
  }, [error]);

  if (!data && isFetching) return <LoadingState text="加载中..." />;
  if (!data && error) {
    return <LoadFailure onRetry={() => void refetch()} />;
  }
  if (!data?.content) return <AppText tone="secondary">暂无内容</AppText>;
  return <HtmlText html={data.content} />;
}
