import { useState } from 'react';
import { explain } from '../../core/errors';
import { showToast } from '../overlays/showToast';

/** The properties of a list that fetches its query again when it is pulled. */
export function usePull(query: { refetch(): Promise<{ error: unknown; data: unknown }> }) {
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = async () => {
    setRefreshing(true);
    const { error, data } = await query.refetch();
    setRefreshing(false);
    if (error && data) showToast(explain(error, '刷新失败，请检查网络设置'));
  };
  return { refreshing, onRefresh };
}
