/** A sheet that is a route of its own, so that the way back from its three screens leads to it. */
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { BottomSheet, ListRow } from '../../ui';
import { Icon } from '../../ui/icons/Icon';

export function AddCustomerScreen() {
  const navigation = useNavigation();
  return (
    <BottomSheet visible={useIsFocused()} title="添加客户" onClose={() => navigation.goBack()}>
      <ListRow
        title="添加新客户"
        subtitle="搜索手机号/澄语号并邀请"
        leading={<Icon name="account-search-outline" />}
        onPress={() => navigation.navigate('AddFriend', { inviteAsCustomer: true })}
      />
      <ListRow
        title="客户邀请二维码"
        subtitle="展示二维码，对方扫码成为客户"
        leading={<Icon name="qrcode" />}
        onPress={() => navigation.navigate('CustomerInviteQr')}
      />
      <ListRow
        title="发送客户邀请"
        subtitle="多选好友发送客户邀请卡片"
        leading={<Icon name="send-outline" />}
        onPress={() => navigation.navigate('SendCustomerInvite')}
      />
    </BottomSheet>
  );
}
