import { useNavigation } from '@react-navigation/native';
import { useAuthStore } from '../auth/authStore';
import { useYouthModeStore } from '../core/device/youthMode';
import { RefusedError } from '../core/errors';
import { getGlobalTCPManager, useTCPConnection } from '../im/connection/coordinator';
import { showAlert } from '../platform/screen/alert';
import { TextDialog, useAction } from '../ui';

const GREETING = '你好，我想加你为好友';

interface Props {
  visible: boolean;
  onClose(): void;
  person: { userId: string; name: string };
  /** Asks them to be a customer in the current company instead. */
  asCustomer?: boolean;
}

/** Asks somebody to be a friend, and then leaves the screen. */
export function ApplyDialog({ visible, onClose, person: { userId, name }, asCustomer }: Props) {
  const navigation = useNavigation();
  useTCPConnection();

  const apply = useAction(
    (greeting: string) =>
      asCustomer
        ? inviteAsCustomer(userId)
        : getGlobalTCPManager().sendFriendApply(userId, greeting || GREETING),
    {
      failureTitle: '发送失败',
      failure: '请检查网络连接后重试',
      onDone: () => {
        onClose();
        showAlert('提示', asCustomer ? '已发送客户邀请' : '已发送添加好友请求', [
          { text: '返回', onPress: navigation.goBack },
        ]);
      },
    },
  );
  const send = (greeting: string) =>
    useYouthModeStore.getState().enabled
      ? showAlert('提示', '青少年模式下无法使用此功能')
      : apply.run(greeting);

  return (
    <TextDialog
      visible={visible}
      title="添加好友"
      description={`向 ${name} 发送好友申请`}
      initialText={GREETING}
      placeholder={GREETING}
      maxLength={50}
      submitLabel="发送"
      onClose={onClose}
      onSubmit={send}
    />
  );
}

async function inviteAsCustomer(userId: string): Promise<void> {
  const { tenantId } = useAuthStore.getState();
  if (!tenantId) throw new RefusedError('当前企业或连接不可用，请重试');
  const customer = { customerStatus: 2, tenantId };
  await getGlobalTCPManager().sendFriendApply(userId, '【邀请成为客户】', undefined, customer);
}
