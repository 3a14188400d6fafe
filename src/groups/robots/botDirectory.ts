import { queryOptions } from '@tanstack/react-query';
import { useState } from 'react';
import { logAndThrow } from '../../core/log';
import { queryClient } from '../../core/query/queryClient';
import { useAction } from '../../ui';
import { botApi } from './botApi';

export interface BotPlace {
  groupId: string;
  organizationId: string;
}

/** A company's bots, each with whether this group has it. */
export const directoryQuery = ({ groupId, organizationId }: BotPlace) =>
  queryOptions({
    queryKey: ['botDirectory', { groupId, organizationId }],
    async queryFn() {
      const [{ data }, own] = await Promise.all([
        botApi.getDirectory({ organizationId }),
        botApi.getGroupBots(groupId, organizationId),
      ]).catch(logAndThrow('[AppBotDirectory] load failed'));
      return data.map(bot => ({ ...bot, installed: own.some(({ appId }) => appId === bot.appId) }));
    },
    staleTime: 0,
  });

/** Installs and uninstalls, one at a time. The directory shows it, whichever screen has asked. */
export function useInstallation(place: BotPlace, screen: 'AppBotDirectory' | 'AppBotProfile') {
  const [busyAppId, setBusyAppId] = useState<string>();
  const { run, isBusy } = useAction(
    async (appId: string, installed: boolean) => {
      setBusyAppId(appId);
      const change = installed ? botApi.installGroup : botApi.uninstallGroup;
      await change(place.groupId, place.organizationId, appId).catch(
        logAndThrow(`[${screen}] update failed`),
      );
      queryClient.setQueryData(directoryQuery(place).queryKey, bots =>
        bots?.map(bot => (bot.appId === appId ? { ...bot, installed } : bot)),
      );
    },
    { failure: '操作失败，请稍后重试' },
  );
  return { setInstalled: run, busyAppId: isBusy ? busyAppId : undefined };
}

export const actionLabel = (installed: boolean, isBusy: boolean) =>
  isBusy ? '处理中' : installed ? '卸载' : '安装';
