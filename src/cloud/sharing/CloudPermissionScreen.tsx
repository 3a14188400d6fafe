/** Composes a node's grants anew: the server replaces them as a whole, and can't tell them. */
import { useState } from 'react';
import { View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { showAlert } from '../../platform/dialogs/alert';
import {
  AppText,
  BackButton,
  confirm,
  Empty,
  FormColumn,
  GroupedScreen,
  IconButton,
  SaveBar,
  ScreenHeader,
  SegmentedControl,
  TextButton,
  useAction,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { cardStyles } from '../cardStyles';
import { cloudDocumentApi } from '../cloudDocumentApi';
import type { CloudPermissionEntry as Grant } from '../records';
import { GrantForm, LEVELS, SUBJECT_NAMES } from './GrantForm';
import { useSubjects } from './useSubjects';

const keyOf = ({ subjectType, subjectId }: Grant) => `${subjectType} ${subjectId}`;

export function CloudPermissionScreen({ nodeId }: ScreenProps<'CloudPermission'>) {
  const cards = useThemedStyles(cardStyles);
  const [permissions, setPermissions] = useState<Grant[]>([]);
  const [isAdding, setIsAdding] = useState(false);
  const [error, setError] = useState('');
  const save = useAction(() => cloudDocumentApi.replacePermissions(nodeId, { permissions }), {
    failure: '保存失败',
    onFailure: setError,
    onDone: () => showAlert('成功', '权限已保存'),
  });

  function add(grant: Grant): void {
    if (!grant.subjectId) showAlert('错误', '请输入成员/部门 ID');
    else if (permissions.some(other => keyOf(other) === keyOf(grant))) {
      showAlert('提示', '该成员/部门已在权限列表中');
    } else {
      setPermissions([...permissions, grant]);
      setIsAdding(false);
    }
  }

  async function askAndSave(): Promise<void> {
    setError('');
    const question =
      permissions.length > 0
        ? `原有的全部授权将被替换为当前的 ${permissions.length} 项，确定保存吗？`
        : '原有的全部授权将被清除，确定保存吗？';
    if (await confirm('替换全部权限', question, { confirmText: '保存' })) await save.run();
  }

  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader
        title="权限管理"
        left={<BackButton />}
        right={
          <TextButton
            icon="plus"
            title="添加"
            accessibilityLabel="添加权限"
            onPress={() => setIsAdding(true)}
          />
        }
      />
      <FormColumn style={cards.column}>
        <AppText variant="footnote" tone="tertiary">
          此处不显示原有授权。保存后，下面的列表将替换原有的全部授权。
        </AppText>
        {permissions.map(grant => (
          <GrantCard
            key={keyOf(grant)}
            grant={grant}
            onChange={changed =>
              setPermissions(permissions.flatMap(one => (one === grant ? (changed ?? []) : one)))
            }
          />
        ))}
        {isAdding && (
          <GrantForm last={permissions.at(-1)} onAdd={add} onClose={() => setIsAdding(false)} />
        )}
        {!isAdding && permissions.length === 0 && (
          <Empty title="暂无权限设置" description="点击右上角添加" />
        )}
      </FormColumn>
      <SaveBar title="保存权限" error={error} isSaving={save.isBusy} onSave={askAndSave} />
    </GroupedScreen>
  );
}

/** `onChange` gets nothing when the grant is removed. */
function GrantCard({ grant, onChange }: { grant: Grant; onChange(changed?: Grant): void }) {
  const { colors } = useAppTheme();
  const cards = useThemedStyles(cardStyles);
  const { subjectType, subjectId } = grant;
  const { nameOf } = useSubjects(subjectType);
  return (
    <View style={cards.card}>
      <View style={cards.row}>
        <AppText variant="bodyMedium" numberOfLines={1} style={cards.wide}>
          {`${SUBJECT_NAMES[subjectType]}: ${nameOf(subjectId) ?? subjectId}`}
        </AppText>
        <IconButton
          icon="close"
          size={20}
          color={colors.text.danger}
          accessibilityLabel="移除权限"
          onPress={() => onChange()}
        />
      </View>
      <SegmentedControl
        value={grant.permissionType}
        options={LEVELS}
        onChange={permissionType => onChange({ ...grant, permissionType })}
      />
    </View>
  );
}
