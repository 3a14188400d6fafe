import { useNavigation } from '@react-navigation/native';
import { useAuthStore } from '../../auth/authStore';
import type { ScreenProps } from '../../core/navigation/routes';
import { showAlert } from '../../platform/dialogs/alert';
import { Empty } from '../../ui';
import { FriendInvitePicker, NoCompany } from './FriendInvitePicker';
import { inviteToCompany } from './invitations';

export function InviteToCompanyScreen(props: ScreenProps<'InviteToCompany'>) {
  const navigation = useNavigation();
  const id = useAuthStore(state => props.organizationId ?? state.workspace.companyId);
  const listed = useAuthStore(state => state.companies.find(it => String(it.id) === id));
  if (!id || !(props.organizationId || listed)) return <NoCompany />;

  // A name counts only along with its id.
  const name = (props.organizationId && props.organizationName) || listed?.name || '';
  return (
    <FriendInvitePicker
      key={id}
      caption="已选企业"
      companyName={name}
      empty={
        <Empty
          title="暂无好友"
          description="先添加好友，再邀请对方加入企业。"
          buttonText="添加好友"
          onButtonPress={() => navigation.navigate('AddFriend')}
        />
      }
      invite={userIds => inviteToCompany({ id, name }, userIds)}
      onSent={count => {
        navigation.goBack();
        showAlert('', `已向 ${count} 位好友发送邀请`);
      }}
    />
  );
}
