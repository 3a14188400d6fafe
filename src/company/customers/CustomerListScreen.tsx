import { useNavigation } from '@react-navigation/native';
import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useAuthStore } from '../../auth/authStore';
import { findContact, useFriendStore } from '../../im/people/friendStore';
import { PersonRow, PersonSkeleton } from '../../people/PersonRow';
import { BackButton, Empty, IconButton, QueryList, Screen, ScreenHeader } from '../../ui';
import { customersQuery, ofTenant, storedCustomersQuery } from './customers';

export function CustomerListScreen() {
  const navigation = useNavigation();
  const tenantId = useAuthStore(state => state.workspace.tenantId);
  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title="我的客户"
        left={<BackButton />}
        right={
          <IconButton
            icon="account-plus-outline"
            size={24}
            accessibilityLabel="添加客户"
            onPress={() => navigation.navigate('AddCustomer')}
          />
        }
      />
      {tenantId ? <Customers tenantId={tenantId} /> : <Empty title="暂无关联企业" />}
    </Screen>
  );
}

function Customers({ tenantId }: { tenantId: string }) {
  const navigation = useNavigation();
  const contacts = useFriendStore();
  const stored = useQuery(storedCustomersQuery(tenantId));
  // Somebody may have said yes meanwhile.
  const query = useInfiniteQuery({ ...customersQuery(tenantId), staleTime: 0 });
  return (
    <QueryList
      query={query}
      arrange={loaded => (query.data ? ofTenant(loaded, tenantId) : (stored.data ?? []))}
      keyOf={customer => customer.friendId}
      renderItem={({ friendId, nickname, avatar, companyName }) => (
        <PersonRow
          person={{
            name: findContact(contacts, friendId)?.remark || nickname || '未知',
            avatar,
            detail: companyName,
          }}
          onPress={() => navigation.navigate('UserProfile', { userId: friendId })}
        />
      )}
      loading={<PersonSkeleton />}
      empty={<Empty title="我的客户为空" description="暂无客户，点击右上角添加" />}
    />
  );
}
