import { useNavigation } from '@react-navigation/native';
import { useYouthModeStore } from '../core/device/youthMode';
import { explain } from '../core/errors';
import { logWarn } from '../core/log';
import { getGlobalTCPManager, useTCPConnection } from '../im/connection/coordinator';
import { showAlert } from '../platform/screen/alert';
import { TextDialog } from '../ui';

const GREETING = '你好，我想加你为好友';

interface Props {
  visible: boolean;
  onClose(): void;
  person: { userId: string; name: string };
}

/** Asks somebody to be a friend, and then leaves the screen. */
export function ApplyDialog({ visible, onClose, person: { userId, name } }: Props) {
  const navigation = useNavigation();
  useTCPConnection();

  const send = async (greeting: string) => {
    if (useYouthModeStore.getState().enabled) {
      return showAlert('提示', '青少年模式下无法使用此功能');
    }
    try {
      await getGlobalTCPManager().sendFriendApply(userId, greeting || GREETING);
    } catch (error) {
      logWarn('[contacts] apply failed:', error);
      return showAlert('发送失败', explain(error, '请检查网络连接后重试'));
    }
    onClose();
    showAlert('提示', '已发送添加好友请求', [{ text: '返回', onPress: navigation.goBack }]);
  };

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
