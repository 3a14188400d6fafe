import { useState } from 'react';
import { View } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { fetchSaaSToken } from '../../auth/workspace/workspace';
import { logWarn } from '../../core/log';
import { LONGEST_NAME } from '../../core/textLimits';
import { AppText, Button, FormColumn, Input, useAction, useAppTheme } from '../../ui';
import { companyApi } from '../companyApi';

interface Props {
  onCancel: (() => void) | undefined;
  onCreated(name: string): void;
}

export function CompanyForm({ onCancel, onCreated }: Props) {
  const { spacing } = useAppTheme();
  const [typed, setTyped] = useState('');
  const [mistake, setMistake] = useState('');
  const companyName = typed.trim();

  // Also heard by a list that the user has gone back to meanwhile.
  const creation = useAction(async () => onCreated(await createCompany(companyName)), {
    failure: '创建失败',
    onFailure: sentence => setMistake(sentence),
  });
  const create = () => {
    setMistake(companyName ? '' : '请输入企业名称');
    if (companyName) void creation.run();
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
        maxLength={LONGEST_NAME}
        autoFocus
        value={typed}
        onChangeText={text => {
          setTyped(text);
          setMistake('');
        }}
        onSubmitEditing={create}
      />
      <Button
        title={creation.isBusy ? '正在开通...' : '开通企业'}
        size="large"
        loading={creation.isBusy}
        disabled={!companyName}
        onPress={create}
      />
      {onCancel && (
        <Button title="取消" type="ghost" disabled={creation.isBusy} onPress={onCancel} />
      )}
    </FormColumn>
  );
}

/**
 * Resolves to the name that the server has given it. From the personal space the founder moves in,
 * where the company's applications are; somebody who works elsewhere stays there.
 */
async function createCompany(companyName: string): Promise<string> {
  const { user } = useAuthStore.getState();
  const created = await companyApi.createCompany({
    companyName,
    account: user?.account || user?.username || '',
    phone: user?.phone ?? '',
    veyUserId: ownUserId(),
  });
  if (created.id && useAuthStore.getState().workspace.mode === 'PERSONAL') {
    // Should that fail, it is founded all the same, and stands in the list.
    await fetchSaaSToken({ companyId: created.id }).catch(error =>
      logWarn('[Company] could not enter the new company', error),
    );
  }
  return created.name || companyName;
}
