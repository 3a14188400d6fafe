import { useState } from 'react';
import { useAuth } from '../../auth/useAuth';
import { showAlert } from '../../platform/dialogs/alert';
import { AppText, Input, useAction, useAppTheme } from '../../ui';
import { changePassword } from './changes';
import { maskPhone, passwordMistake } from './rules';
import { type SmsCode, SmsFields, SmsForm } from './SmsForm';

const LONGEST = 20;

export function PasswordForm(props: { sms: SmsCode; boundPhone: string; onClose(): void }) {
  const { sms, boundPhone, onClose } = props;
  const { spacing } = useAppTheme();
  const { login } = useAuth();
  const [code, setCode] = useState('');
  const [password, setPassword] = useState('');
  const [repeated, setRepeated] = useState('');
  const save = useAction(changePassword, {
    failureTitle: '错误',
    failure: '密码修改失败',
    onDone: onClose,
  });
  const submit = () => {
    const mistake = passwordMistake({ code, password, repeated });
    if (mistake) showAlert('提示', mistake);
    else void save.run(code.trim(), password, login);
  };

  return (
    <SmsForm isBusy={save.isBusy} onClose={onClose} onSubmit={submit}>
      <AppText variant="footnote" tone="tertiary" style={{ marginBottom: spacing.space3 }}>
        验证码将发送至 {maskPhone(boundPhone)}
      </AppText>
      <SmsFields
        sms={sms}
        phone={boundPhone}
        withoutPhone="未绑定手机号，无法修改密码"
        placeholder="短信验证码"
        code={code}
        onChangeCode={setCode}
        onSubmit={submit}
      />
      <Input
        accessibilityLabel="新密码"
        placeholder="请输入新密码（至少6位）"
        value={password}
        onChangeText={setPassword}
        autoComplete="new-password"
        maxLength={LONGEST}
        password
      />
      <Input
        accessibilityLabel="确认新密码"
        placeholder="请确认新密码"
        value={repeated}
        onChangeText={setRepeated}
        onSubmitEditing={submit}
        autoComplete="new-password"
        maxLength={LONGEST}
        password
      />
    </SmsForm>
  );
}
