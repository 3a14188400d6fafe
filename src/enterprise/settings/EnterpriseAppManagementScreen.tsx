import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { logAndThrow, logDebug, logWarn } from '../../core/log';
import type { ScreenProps } from '../../core/navigation/routes';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import type { TenantApp } from '../../im/organizations/records';
import {
  Empty,
  FormColumn,
  GroupedScreen,
  RowSection,
  SwitchRow,
  useAction,
  useAppTheme,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { NO_ORGANIZATION, useOrganization } from '../enterpriseOrg';
import { Loaded } from '../parts/Loaded';
import { visitQuery } from '../queries';

const TAG = '[EnterpriseAppManagementScreen]';

async function loadApps(organizationId: string): Promise<TenantApp[]> {
  if (organizationId === NO_ORGANIZATION) {
    logWarn(`${TAG} organizationId 无效，跳过请求`);
    return [];
  }
  const apps = await enterpriseApi
    .getTenantApps(organizationId)
    .catch(logAndThrow(`${TAG} 获取应用列表失败:`));
  logDebug(TAG, { organizationId, apps: apps.length });
  return apps;
}

export function EnterpriseAppManagementScreen(props: ScreenProps<'EnterpriseAppManagement'>) {
  const { organizationId } = useOrganization(props);
  const query = useQuery(visitQuery('apps', organizationId, loadApps));
  return (
    <GroupedScreen safeArea={false}>
      <Loaded query={query} failure="获取应用列表失败">
        {apps =>
          apps.length === 0 ? (
            <Empty icon="view-grid-outline" title="暂无应用" />
          ) : (
            <FormColumn key={organizationId}>
              <RowSection leadingWidth={24}>
                {apps.map(app => (
                  <AppRow key={app.id} organizationId={organizationId} app={app} />
                ))}
              </RowSection>
            </FormColumn>
          )
        }
      </Loaded>
    </GroupedScreen>
  );
}

/** The switch moves at once, and back when the server doesn't follow. */
function AppRow({ organizationId, app }: { organizationId: string; app: TenantApp }) {
  const { accent } = useAppTheme().colors.action;
  const [stored, setStored] = useState(app.enabled);
  const flip = useAction(
    async (enabled: boolean) => {
      await enterpriseApi
        .updateAppStatus(organizationId, app.id, enabled)
        .catch(logAndThrow(`${TAG} 更新状态失败:`));
      logDebug(TAG, { organizationId, appId: app.id, enabled });
      return enabled;
    },
    { failure: '操作失败，请重试', onDone: enabled => setStored(enabled) },
  );
  return (
    <SwitchRow
      label={app.name}
      description={app.description}
      accessibilityLabel={`${app.name} 开关`}
      leading={
        <View style={{ width: 24 }}>
          {flip.isBusy ? <ActivityIndicator color={accent} /> : <Icon name="view-grid-outline" />}
        </View>
      }
      value={flip.isBusy ? !stored : stored}
      onValueChange={flip.run}
    />
  );
}
