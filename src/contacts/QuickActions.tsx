import { useNavigation } from '@react-navigation/native';
import { useAuthStore } from '../auth/authStore';
import { useCurrentCompany } from '../auth/workspace/currentCompany';
import { useFriendStore } from '../im/people/friendStore';
import { Badge, ListRow } from '../ui';
import { Icon } from '../ui/icons/Icon';

/** The rows above the contacts. */
export function QuickActions() {
  const navigation = useNavigation();
  const friendApplyCount = useFriendStore(state => state.friendApplyCount);
  const departments = useAuthStore(state =>
    state.companies.length > 0 ? 'ManageEnterprise' : 'Company',
  );
  const isInCompany = useCurrentCompany() !== undefined;
  return (
    <>
      <ListRow
        title="新添加的人"
        leading={<Icon name="account-plus-outline" />}
        trailing={friendApplyCount > 0 && <Badge value={friendApplyCount} />}
        onPress={() => navigation.navigate('FriendRequests')}
      />
      <ListRow
        title="部门管理"
        leading={<Icon name="account-group-outline" />}
        onPress={() => navigation.navigate(departments)}
      />
      {isInCompany && (
        <>
          <ListRow
            title="邀请加入企业"
            leading={<Icon name="office-building-outline" />}
            onPress={() => navigation.navigate('InviteToCompany')}
          />
          <ListRow
            title="我的客户"
            leading={<Icon name="account-tie-outline" />}
            onPress={() => navigation.navigate('CustomerList')}
          />
        </>
      )}
    </>
  );
}
