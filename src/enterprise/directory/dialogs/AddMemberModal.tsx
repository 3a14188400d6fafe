import type { DialogProps } from '../../parts/DialogFrame';
import { saveMember } from '../changes';
import { CandidateDialog } from './CandidateDialog';

interface Props extends DialogProps {
  organizationId: string;
  departmentId: string;
}

export function AddMemberModal({ departmentId, ...dialog }: Props) {
  const { visible, organizationId } = dialog;
  // Each opening begins anew.
  if (!visible) return null;
  return (
    <CandidateDialog
      {...dialog}
      title="添加成员"
      prompt="请选择要添加的用户"
      failureTitle="添加失败"
      onPick={({ id }) => saveMember({ userId: id, organizationId, departmentId })}
    />
  );
}
