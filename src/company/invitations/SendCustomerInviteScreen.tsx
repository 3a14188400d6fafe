import { useNavigation } from '@react-navigation/native';
import { useAuthStore } from '../../auth/authStore';
import { useCurrentCompany } from '../../auth/workspace/currentCompany';
import { useLeave } from '../../core/navigation/results';
import { showAlert } from '../../platform/dialogs/alert';
import { Empty } from '../../ui';
import { FriendInvitePicker, NoCompany } from './FriendInvitePicker';
import { inviteAsCustomers } from './invitations';

export function SendCustomerInviteScreen() {
  const navigation = useNavigation();
  const leave = useLeave('AddCustomer');
  const tenantId = useAuthStore(state => state.workspace.tenantId);
  const companyName = useCurrentCompany()?.name ?? '';
  if (!tenantId) return <NoCompany />;

  return (
    <FriendInvitePicker
      caption="企业名称"
      companyName={companyName}
      empty={
        <Empty
          title="好友列表为空"
          description="暂无好友可邀请"
          buttonText="添加好友"
          onButtonPress={() => navigation.navigate('AddFriend')}
        />
      }
      invite={userIds => inviteAsCustomers({ id: tenantId, companyName }, userIds)}
      onSent={count => {
        // The sheet that led here has done its job; a banner or a page may have led here instead.
        leave(true);
        showAlert('', `已向 ${count} 位好友发送客户邀请`);
      }}
    />
  );
}
