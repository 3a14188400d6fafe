import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { rememberFocus } from '../../platform/input/focus';
import {
  AppText,
  Button,
  choose,
  IconButton,
  Input,
  SegmentedControl,
  useDismiss,
  useThemedStyles,
} from '../../ui';
import { cardStyles } from '../cardStyles';
import type { CloudPermissionEntry } from '../records';
import { useSubjects } from './useSubjects';

export const SUBJECT_NAMES = { USER: '用户', DEPARTMENT: '部门' };

const SUBJECTS = (['USER', 'DEPARTMENT'] as const).map(value => ({
  value,
  label: SUBJECT_NAMES[value],
}));

export const LEVELS = [
  { value: 'READ', label: '可查看' },
  { value: 'EDIT', label: '可编辑' },
] as const;

interface Props {
  /** Its kind and level are those to begin with. */
  last?: CloudPermissionEntry;
  onAdd(grant: CloudPermissionEntry): void;
  onClose(): void;
}

export function GrantForm({ last, onAdd, onClose }: Props) {
  const cards = useThemedStyles(cardStyles);
  const [subjectType, setSubjectType] = useState(last?.subjectType ?? 'USER');
  const [permissionType, setPermissionType] = useState(last?.permissionType ?? 'READ');
  const [typed, setTyped] = useState('');
  const add = () => onAdd({ subjectType, subjectId: typed.trim(), permissionType });
  const { choices, nameOf } = useSubjects(subjectType);
  const pickLabel = `选择${SUBJECT_NAMES[subjectType]}`;
  const pick = async () => setTyped((await choose(pickLabel, choices)) ?? typed);
  useDismiss(true, onClose);
  // Before its field takes the focus.
  const [returnFocus] = useState(rememberFocus);
  useEffect(() => returnFocus, [returnFocus]);

  return (
    <View style={cards.card}>
      <View style={cards.row}>
        <AppText variant="headline" style={cards.wide}>
          添加权限
        </AppText>
        <IconButton icon="close" size={20} accessibilityLabel="关闭" onPress={onClose} />
      </View>
      <SegmentedControl value={subjectType} options={SUBJECTS} onChange={setSubjectType} />
      <Input
        accessibilityLabel="成员ID"
        placeholder={subjectType === 'USER' ? '请输入用户ID' : '请输入部门ID'}
        helper={nameOf(typed)}
        rightIcon={
          choices.length > 0 && (
            <IconButton
              icon="account-search-outline"
              size={22}
              accessibilityLabel={pickLabel}
              onPress={pick}
            />
          )
        }
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={add}
        blurOnSubmit={false}
        containerStyle={cards.field}
        autoCapitalize="none"
        autoCorrect={false}
        autoFocus
      />
      <SegmentedControl value={permissionType} options={LEVELS} onChange={setPermissionType} />
      <Button title="确认添加" type="secondary" onPress={add} />
    </View>
  );
}
