/** Every customer of a tenant, with the employee who looks after them. */
import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import type { ScreenProps } from '../../core/navigation/routes';
import { onDeviceClock } from '../../core/time/beijingTime';
import type { TenantCustomer, TenantCustomerFilter } from '../../im/organizations/customerApi';
import {
  BackButton,
  Empty,
  ListRow,
  QueryList,
  Screen,
  ScreenHeader,
  TextButton,
  useAction,
} from '../../ui';
import { NO_ORGANIZATION, useOwnCompany } from '../enterpriseOrg';
import { Loaded } from '../parts/Loaded';
import { currentMembersQuery } from '../queries';
import { CustomerFilters, type Narrowing, STATUSES } from './CustomerFilters';
import { customersQuery, exportCustomers } from './customers';

const CLOSED = '无法查看客户管理';

export function CustomerManagementScreen({ orgId, orgName }: ScreenProps<'CustomerManagement'>) {
  const company = useOwnCompany();
  const tenantId = useAuthStore(state => state.workspace.tenantId);
  const members = useQuery({
    ...currentMembersQuery(tenantId ?? NO_ORGANIZATION, '[CustomerManagement] load members failed'),
    enabled: tenantId !== null,
  });
  const hasLeft = members.data?.some(({ userId, resigned }) => resigned && userId === ownUserId());
  const [narrowing, setNarrowing] = useState<Narrowing>({});
  const filter = { tenantId: orgId ?? company.id, ...narrowing };
  const exporting = useAction(() => exportCustomers(filter), {
    failureTitle: '导出失败',
    failure: '请检查网络后重试',
  });

  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title={orgName ?? company.name ?? '客户管理'}
        left={<BackButton />}
        right={
          hasLeft === false && (
            <TextButton title="导出" loading={exporting.isBusy} onPress={() => exporting.run()} />
          )
        }
      />
      {tenantId === null || hasLeft ? (
        <Empty title={CLOSED} description={hasLeft ? '您已离职，暂无查看权限' : '暂无关联企业'} />
      ) : (
        <Loaded query={members} failure={CLOSED} description="成员状态查询失败">
          {all => (
            <>
              <CustomerFilters
                employees={all.filter(member => !member.resigned)}
                narrowing={narrowing}
                onChange={change => setNarrowing({ ...narrowing, ...change })}
              />
              <Customers filter={filter} />
            </>
          )}
        </Loaded>
      )}
    </Screen>
  );
}

function Customers({ filter }: { filter: TenantCustomerFilter }) {
  return (
    <QueryList
      query={useInfiniteQuery(customersQuery(filter))}
      keyOf={({ id }) => id}
      empty={<Empty title="客户列表为空" description="暂无客户" />}
      renderItem={customer => <CustomerRow {...customer} />}
    />
  );
}

function CustomerRow({ customerName, employeeName, customerStatus, createdAt }: TenantCustomer) {
  const status = STATUSES.find(({ value }) => value === customerStatus)?.label ?? '';
  return (
    <ListRow
      title={`${customerName} （${employeeName}）`}
      subtitle={`${status} · ${onDeviceClock(createdAt).slice(0, 16)}`}
    />
  );
}
