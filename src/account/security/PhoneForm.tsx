import { useState } from 'react';
import { asTypedPhone } from '../../core/typedText';
import { showAlert } from '../../platform/dialogs/alert';
import { Input, useAction } from '../../ui';
import { changePhone } from './changes';
import { phoneMistake } from './rules';
import { type SmsCode, SmsFields, SmsForm } from './SmsForm';

export function PhoneForm(props: { sms: SmsCode; boundPhone: string; onClose(): void }) {
  const { sms, boundPhone, onClose } = props;
  const [phone, setPhone] = useState(boundPhone);
  const [code, setCode] = useState('');
  const save = useAction(changePhone, {
    failureTitle: '错误',
    failure: '手机号修改失败',
    onDone: () => {
      onClose();
      showAlert('提示', '手机号修改成功');
    },
  });
  const submit = () => {
    const mistake = phoneMistake({ phone, code });
    if (mistake) showAlert('提示', mistake);
    else void save.run(phone, code.trim());
  };

  return (
    <SmsForm isBusy={save.isBusy} onClose={onClose} onSubmit={submit}>
      <Input
        accessibilityLabel="新手机号"
        placeholder="请输入新手机号"
        value={phone}
        onChangeText={text => setPhone(asTypedPhone(text))}
        keyboardType="phone-pad"
        selectTextOnFocus
      />
      <SmsFields
        sms={sms}
        phone={phone}
        withoutPhone="请输入新手机号"
        placeholder="验证码"
        code={code}
        onChangeCode={setCode}
        onSubmit={submit}
      />
    </SmsForm>
  );
}
