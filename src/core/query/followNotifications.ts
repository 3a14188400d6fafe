import type { QueryKey } from '@tanstack/react-query';
import { pushService } from '../device/push';
import { queryClient } from './queryClient';

/** What notifications of this type tell of is asked for again where it shows. */
export const followNotifications = (type: string, queryKey: QueryKey) =>
  pushService.addListener(({ extras }) => {
    if (extras.type === type) void queryClient.invalidateQueries({ queryKey });
  });
