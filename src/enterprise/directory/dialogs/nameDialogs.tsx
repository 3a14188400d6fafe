/** The dialogs that ask for one name. */
import { type ComponentProps, type ReactNode, useState } from 'react';
import { LONGEST_NAME } from '../../../core/textLimits';
import type { EnterpriseMember } from '../../../im/organizations/records';
import { showAlert } from '../../../platform/dialogs/alert';
import { confirm, FormColumn, Input, TextButton, useAction } from '../../../ui';
import { DialogFrame, type DialogProps } from '../../parts/DialogFrame';
import { changeMember, removeMember, saveDepartment } from '../changes';

interface AddProps extends DialogProps {
  organizationId: string;
  /** None at the top. */
  parentId?: string;
}

/** What was typed stays until the department has been made. */
export function AddDepartmentModal({ organizationId, parentId, ...dialog }: AddProps) {
  const [text, setText] = useState('');
  const name = text.trim();
  const add = useAction(() => saveDepartment({ name, organizationId, pid: parentId }), {
    failureTitle: '创建失败',
    failure: '请稍后重试',
    onDone() {
      // The next one's name may stand there by now.
      setText(typed => (typed === text ? '' : typed));
      dialog.onClose();
    },
  });
  return (
    <NameDialog
      {...dialog}
      title="添加部门"
      field={{ placeholder: '请输入部门名称', value: text, onChangeText: setText }}
      action={{
        title: '确定',
        dimmed: !name,
        loading: add.isBusy,
        onPress: () => (name ? add.run() : showAlert('提示', '请输入部门名称')),
      }}
    />
  );
}

interface RenameProps extends DialogProps {
  organizationId: string;
  deptId: string;
  currentName: string;
  onRenamed?(name: string): void;
}

export function RenameDepartmentModal(props: RenameProps) {
  const { organizationId, deptId, currentName, onRenamed, ...dialog } = props;
  const [text, setText] = useState(currentName);
  const name = text.trim();
  const rename = useAction(() => saveDepartment({ id: deptId, name, organizationId }), {
    failureTitle: '重命名失败',
    failure: '请稍后重试',
    onDone() {
      onRenamed?.(name);
      dialog.onClose();
    },
  });
  return (
    <NameDialog
      {...dialog}
      title="重命名部门"
      field={{ placeholder: '请输入新部门名称', value: text, onChangeText: setText }}
      action={{
        title: '保存',
        disabled: !name || name === currentName,
        loading: rename.isBusy,
        onPress: () => rename.run(),
      }}
    />
  );
}

export function EditMemberModal({ member, ...dialog }: DialogProps & { member: EnterpriseMember }) {
  const [text, setText] = useState(member.name);
  const outcomes = { failure: '请稍后重试', onDone: dialog.onClose };
  const rename = useAction(() => changeMember(member, { name: text.trim() }), {
    ...outcomes,
    failureTitle: '更新失败',
  });
  const remove = useAction(() => removeMember(member), {
    ...outcomes,
    failureTitle: '删除失败',
    hasNotice: true,
  });

  const askToRemove = async () => {
    const question = `确定移除成员"${member.name}"？`;
    if (await confirm('确认删除', question, { confirmText: '删除', danger: true })) {
      await remove.run();
    }
  };

  return (
    <NameDialog
      {...dialog}
      title="编辑成员"
      field={{ placeholder: '成员姓名', value: text, onChangeText: setText }}
      action={{ title: '保存', loading: rename.isBusy, onPress: () => rename.run() }}
    >
      <TextButton title="移出此成员" accessibilityLabel="删除此成员" danger onPress={askToRemove} />
    </NameDialog>
  );
}

interface NameDialogProps extends DialogProps {
  title: string;
  field: { placeholder: string; value: string; onChangeText(text: string): void };
  action: ComponentProps<typeof TextButton>;
  children?: ReactNode;
}

function NameDialog({ field, children, ...frame }: NameDialogProps) {
  const { disabled, onPress } = frame.action;
  return (
    <DialogFrame {...frame}>
      <FormColumn>
        <Input
          {...field}
          maxLength={LONGEST_NAME}
          accessibilityLabel={field.placeholder}
          onSubmitEditing={disabled ? undefined : onPress}
          autoFocus
        />
        {children}
      </FormColumn>
    </DialogFrame>
  );
}
