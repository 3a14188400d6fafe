/** Where an administrator arranges a company's workbench. */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { useAuthStore } from '../../auth/authStore';
import { logAndThrow } from '../../core/log';
import type { ScreenProps } from '../../core/navigation/routes';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import { BackButton, Empty, GroupedScreen, QueryFallback, ScreenHeader } from '../../ui';
import { ArrangementEditor } from './ArrangementEditor';
import { workingCopy } from './arrangement';

const NO_ORGANIZATION = '0';

const arrangementQuery = (organizationId: string) =>
  queryOptions({
    queryKey: ['enterprise', 'arrangement', organizationId],
    async queryFn() {
      const [stored, apps] = await Promise.all([
        enterpriseApi.getWorkbenchConfig(organizationId),
        enterpriseApi.getTenantApps(organizationId),
      ]).catch(logAndThrow('[WorkbenchDisplay] 加载失败'));
      return { config: workingCopy(stored, apps), apps };
    },
    enabled: organizationId !== NO_ORGANIZATION,
    // A change of the groups stores all of them: it must not begin from what an earlier visit has read.
    gcTime: 0,
    staleTime: Number.POSITIVE_INFINITY,
  });

export function WorkbenchDisplayScreen(props: ScreenProps<'EnterpriseWorkbenchDisplay'>) {
  const ownCompanyId = useAuthStore(state => state.workspace.companyId ?? state.companies[0]?.id);
  const organizationId = String(props.organizationId ?? ownCompanyId ?? NO_ORGANIZATION);
  const query = useQuery(arrangementQuery(organizationId));
  const { data } = query;

  if (data) {
    return (
      <ArrangementEditor
        key={organizationId}
        organizationId={organizationId}
        initial={data.config}
        availableApps={data.apps}
      />
    );
  }
  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader title="工作台显示" left={<BackButton />} />
      {organizationId === NO_ORGANIZATION ? (
        <Empty title="无效的组织" style={{ flex: 1 }} />
      ) : (
        <QueryFallback
          query={query}
          failure={{ title: '加载配置失败', otherwise: '请检查网络后重试' }}
        />
      )}
    </GroupedScreen>
  );
}
