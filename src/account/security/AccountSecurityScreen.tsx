import { useState } from 'react';
import { ScrollView } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import { useSmsCode } from '../../auth/useSmsCode';
import { showAlert } from '../../platform/dialogs/alert';
import { clipboard } from '../../platform/sharing/clipboard';
import {
  AppModal,
  confirm,
  GroupedScreen,
  Loading,
  RowSection,
  showToast,
  TextDialog,
  useAction,
  useAppTheme,
} from '../../ui';
import { ProfileItem } from '../ProfileItem';
import { closeAccount, setAccount } from './changes';
import { PasswordForm } from './PasswordForm';
import { PhoneForm } from './PhoneForm';
import { accountMistake, maskPhone } from './rules';

export function AccountSecurityScreen() {
  const { spacing } = useAppTheme();
  const user = useAuthStore(state => state.user);
  const phone = user?.phone ?? '';
  const username = user?.username ?? '';
  const [dialog, setDialog] = useState<'phone' | 'password' | 'account'>();
  const close = () => setDialog(undefined);
  // Here, so that a countdown goes on while its dialog is closed.
  const phoneSms = useSmsCode({ scene: 'UPDATE_PHONE', autoLoadCaptcha: false });
  const passwordSms = useSmsCode({ scene: 'FORGET_PASSWORD', autoLoadCaptcha: false });

  const naming = useAction(setAccount, {
    failureTitle: '错误',
    failure: '澄语号设置失败',
    onDone: () => {
      close();
      showAlert('提示', '澄语号设置成功');
    },
  });
  const submitAccount = (account: string) => {
    const mistake = accountMistake(account);
    return mistake ? showAlert('提示', mistake) : naming.run(account);
  };

  const closing = useAction(closeAccount, { failureTitle: '注销失败', failure: '请稍后重试' });
  const askToClose = async () => {
    const question = '注销后将无法再登录该账号，确定继续吗？';
    if (await confirm('注销账号', question, { confirmText: '确认注销', danger: true }))
      await closing.run();
  };

  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={{ padding: spacing.space4, gap: spacing.space4 }}>
        <RowSection>
          <ProfileItem
            label="手机号"
            value={maskPhone(phone) || '未绑定'}
            onPress={() => setDialog('phone')}
          />
          <ProfileItem label="密码" value="修改密码" onPress={() => setDialog('password')} />
          <ProfileItem label="账号" value={username} onPress={() => copy(username)} />
          <ProfileItem
            label="澄语号"
            value={user?.account || '设置'}
            onPress={user?.account ? undefined : () => setDialog('account')}
          />
        </RowSection>
        <RowSection>
          <ProfileItem label="注销账号" danger onPress={askToClose} />
        </RowSection>
      </ScrollView>
      <AppModal visible={dialog === 'phone'} title="修改手机号" onClose={close}>
        <PhoneForm sms={phoneSms} boundPhone={phone} onClose={close} />
      </AppModal>
      <AppModal visible={dialog === 'password'} title="修改密码" onClose={close}>
        <PasswordForm sms={passwordSms} boundPhone={phone} onClose={close} />
      </AppModal>
      <TextDialog
        visible={dialog === 'account'}
        title="设置澄语号"
        description="澄语号仅支持数字、英文字母、_和-，至少包含一个英文字母，6-32位"
        placeholder="请输入澄语号"
        maxLength={32}
        isVerbatim
        onClose={close}
        onSubmit={submitAccount}
      />
      <Loading visible={closing.isBusy} />
    </GroupedScreen>
  );
}

function copy(username: string): void {
  if (!username) return;
  clipboard.setText(username).then(
    () => showAlert('提示', '账号已复制'),
    () => showToast('复制失败'),
  );
}
