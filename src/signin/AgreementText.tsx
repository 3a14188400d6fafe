import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { articleQuery } from '../auth/articleApi';
import { logError } from '../core/log';
import { queryClient } from '../core/query/queryClient';
import { AppText, LoadingState } from '../ui';
import { HtmlText } from '../ui/text/HtmlText';

export function AgreementText({ id, onTitle }: { id: number; onTitle(title?: string): void }) {
  const query = { ...articleQuery(id, { skipAuth: true }), retry: false };
  const { data, error, isLoading } = useQuery(query, queryClient);
  useEffect(() => onTitle(data?.title), [data?.title, onTitle]);
  useEffect(() => {
    if (error) logError('获取协议失败:', error);
  }, [error]);

  if (isLoading) return <LoadingState text="加载中..." />;
  if (!data?.content) return <AppText tone="secondary">暂无内容</AppText>;
  return <HtmlText html={data.content} />;
}
