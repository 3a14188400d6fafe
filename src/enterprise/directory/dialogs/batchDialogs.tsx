/** The two changes that can be made to many members at once. */
import { useState } from 'react';
import { View } from 'react-native';
import { LONGEST_NAME } from '../../../core/textLimits';
import type { Department } from '../../../im/organizations/records';
import { Empty, FormColumn, Input, Radio } from '../../../ui';
import { BatchDialog, type BatchProps, type BatchWords } from './BatchDialog';

const MOVE: BatchWords = {
  title: '批量移动成员',
  nobodyChosen: '请先选择要移动的成员',
  instruction: '请选择目标部门',
  action: '确认移动',
  nothingToChange: '请选择目标部门',
  question: count => ['确认移动', `确定将 ${count} 名成员移动到目标部门？`],
  verb: '移动',
  failure: '批量移动成员失败，请稍后重试',
};

interface MoveProps extends BatchProps {
  currentDepartmentId: string;
  departments: readonly Department[];
}

export function BatchMoveMembersModal({ currentDepartmentId, departments, ...batch }: MoveProps) {
  const [departmentId, setDepartmentId] = useState<string>();
  const targets = departments.filter(({ id }) => id !== currentDepartmentId);
  return (
    <BatchDialog {...batch} words={MOVE} change={{ departmentId }}>
      {() => (
        <FormColumn>
          {targets.length === 0 && <Empty title="暂无可选部门" />}
          <View role="radiogroup">
            {targets.map(({ id, name }) => (
              <Radio
                key={id}
                label={name}
                checked={id === departmentId}
                onPress={() => setDepartmentId(id)}
              />
            ))}
          </View>
        </FormColumn>
      )}
    </BatchDialog>
  );
}

const SET_INFO: BatchWords = {
  title: '批量设置成员信息',
  nobodyChosen: '请先选择要设置的成员',
  instruction: '填写要更新的信息（留空则不修改）',
  action: '确认设置',
  nothingToChange: '请至少填写一个字段（姓名或手机号）',
  question: count => ['确认更新', `确定更新 ${count} 名成员的信息？`],
  verb: '更新',
  failure: '批量更新成员信息失败，请稍后重试',
};

export function BatchSetMemberInfoModal(batch: BatchProps) {
  const [name, setName] = useState('');
  const [phone, setPhone] = useState('');
  return (
    <BatchDialog {...batch} words={SET_INFO} change={{ name: name.trim(), phone: phone.trim() }}>
      {submit => (
        <FormColumn>
          <View>
            <Input
              accessibilityLabel="姓名"
              placeholder="姓名（留空则不修改）"
              maxLength={LONGEST_NAME}
              value={name}
              onChangeText={setName}
              onEnter={submit}
            />
            <Input
              accessibilityLabel="手机号"
              placeholder="手机号（留空则不修改）"
              keyboardType="phone-pad"
              value={phone}
              onChangeText={setPhone}
              onSubmitEditing={submit}
            />
          </View>
        </FormColumn>
      )}
    </BatchDialog>
  );
}
