import { useAuthStore } from '../auth/authStore';
import { RefusedError } from '../core/errors';
import { useTCPConnection } from '../im/connection/coordinator';
import { showAlert } from '../platform/dialogs/alert';
import { TextDialog, useAction } from '../ui';
import { APPLICATION_SENT, CUSTOMER_GREETING, GREETING, sendApplication } from './application';

interface Props {
  visible: boolean;
  onClose(): void;
  person: { userId: string; name: string };
  /** Asks them to be a customer in the current company instead. */
  asCustomer?: boolean;
  /** For a screen that has nothing more to do once they are asked. */
  onLeave?(): void;
}

/** Asks somebody to be a friend. The answer about the last one may come while it asks the next. */
export const ApplyDialog = (props: Props) => <Dialog key={props.person.userId} {...props} />;

function Dialog({ visible, onClose, person, asCustomer, onLeave }: Props) {
  const { userId, name } = person;
  useTCPConnection();

  const apply = useAction(
    (greeting: string) =>
      asCustomer ? inviteAsCustomer(userId) : sendApplication(userId, greeting || GREETING),
    {
      failureTitle: '发送失败',
      failure: '请检查网络连接后重试',
      onDone: () => {
        onClose();
        showAlert('提示', asCustomer ? '已发送客户邀请' : APPLICATION_SENT, [
          { text: onLeave ? '返回' : '确定', onPress: onLeave },
        ]);
      },
    },
  );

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
      onSubmit={userId ? apply.run : () => showAlert('提示', '无法获取对方信息，请重新搜索')}
    />
  );
}

async function inviteAsCustomer(userId: string): Promise<void> {
  const { tenantId } = useAuthStore.getState().workspace;
  if (!tenantId) throw new RefusedError('当前企业或连接不可用，请重试');
  await sendApplication(userId, CUSTOMER_GREETING, undefined, { customerStatus: 2, tenantId });
}
