import { useState } from 'react';
import { View } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { explain } from '../../core/errors';
import { AppText, Button, FormColumn, Input, useAppTheme } from '../../ui';
import { companyApi } from '../companyApi';

interface Props {
  onCancel: (() => void) | undefined;
  onCreated(name: string): void;
}

export function CompanyForm({ onCancel, onCreated }: Props) {
  const { spacing } = useAppTheme();
  const [typed, setTyped] = useState('');
  const [mistake, setMistake] = useState('');
  const [isCreating, setIsCreating] = useState(false);
  const companyName = typed.trim();

  const create = async () => {
    if (isCreating) return;
    setMistake(companyName ? '' : '请输入企业名称');
    if (!companyName) return;
    const { user } = useAuthStore.getState();
    setIsCreating(true);
    try {
      const created = await companyApi.createCompany({
        companyName,
        account: user?.account || user?.username || '',
        phone: user?.phone ?? '',
        veyUserId: ownUserId(),
      });
      onCreated(created.name || companyName);
    } catch (error) {
      setMistake(explain(error, '创建失败'));
    }
    setIsCreating(false);
  };

  return (
    <FormColumn>
      <View style={{ gap: spacing.space2 }}>
        <AppText variant="title1">开通企业服务</AppText>
        <AppText variant="subhead" tone="secondary">
          创建企业工作空间，统一使用企业应用、审批和协作能力。
        </AppText>
      </View>
      <Input
        label="企业名称"
        placeholder="请输入企业名称"
        helper="建议使用营业执照或组织证件上的完整名称。"
        error={mistake || undefined}
        maxLength={64}
        autoFocus
        value={typed}
        onChangeText={text => {
          setTyped(text);
          setMistake('');
        }}
        onSubmitEditing={create}
      />
      <Button
        title={isCreating ? '正在开通...' : '开通企业'}
        size="large"
        loading={isCreating}
        disabled={!companyName}
        onPress={create}
      />
      {onCancel && <Button title="取消" type="ghost" disabled={isCreating} onPress={onCancel} />}
    </FormColumn>
  );
}
