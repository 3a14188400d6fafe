import { useNavigation } from '@react-navigation/native';
import { useAuthStore } from '../auth/authStore';
import { useCurrentCompany } from '../auth/workspace/currentCompany';
import { useFriendStore } from '../im/people/friendStore';
import { Badge, ListRow, useAppTheme } from '../ui';
import { Icon, type IconName } from '../ui/icons/Icon';
import { CONTACT_ICONS } from './icons';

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
        leading={<RowIcon name={CONTACT_ICONS.newFriend} />}
        trailing={friendApplyCount > 0 && <Badge value={friendApplyCount} />}
        onPress={() => navigation.navigate('FriendRequests')}
      />
      <ListRow
        title="部门管理"
        leading={<RowIcon name={CONTACT_ICONS.myGroup} />}
        onPress={() => navigation.navigate(departments)}
      />
      {isInCompany && (
        <>
          <ListRow
            title="邀请加入企业"
            leading={<RowIcon name="account-plus-outline" />}
            onPress={() => navigation.navigate('InviteToCompany')}
          />
          <ListRow
            title="我的客户"
            leading={<RowIcon name="account-tie-outline" />}
            onPress={() => navigation.navigate('CustomerList')}
          />
        </>
      )}
    </>
  );
}

function RowIcon({ name }: { name: IconName }) {
  return <Icon name={name} size={22} color={useAppTheme().colors.icon.secondary} />;
}
