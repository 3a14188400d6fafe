import { useQuery } from '@tanstack/react-query';
import type {
  Department,
  EnterpriseMember,
  MemberCandidate,
} from '../../../im/organizations/records';
import { Avatar, confirm, ListRow, TextButton, useAction } from '../../../ui';
import { WithControl } from '../../parts/Cards';
import type { DialogProps } from '../../parts/DialogFrame';
import { departmentQuery } from '../../queries';
import { setHead } from '../changes';
import { CandidateDialog } from './CandidateDialog';

interface Props extends DialogProps {
  organizationId: string;
  department: Department;
  /** The department's own, who are offered first. */
  members: readonly EnterpriseMember[];
}

export function SetDepartmentHeadModal({ department, members, ...dialog }: Props) {
  const { visible, organizationId, onClose } = dialog;
  const detail = useQuery({ ...departmentQuery(department.id), enabled: visible });
  // A detail that is being read again may still name the former head.
  const newest = detail.data && !detail.isFetching ? detail.data : department;
  // It may say no more than who they are, while the list has their name.
  const head = !newest.userNickname && newest.userId === department.userId ? department : newest;
  const clear = useAction(() => setHead(organizationId, department, ''), {
    failureTitle: '操作失败',
    failure: '请稍后重试',
    hasNotice: true,
    onDone: onClose,
  });

  const askToClear = async () => {
    if (await confirm('确认清除', '确定清除当前部门负责人？')) await clear.run();
  };

  return (
    <CandidateDialog
      {...dialog}
      title="设置部门负责人"
      suggested={members.map(memberToCandidate)}
      prompt="请选择要设为负责人的用户"
      failureTitle="设置失败"
      onPick={({ id }) => setHead(organizationId, department, id)}
    >
      {head.userId !== '' && (
        <WithControl
          control={
            <TextButton title="清除" accessibilityLabel="清除负责人" danger onPress={askToClear} />
          }
        >
          <ListRow
            title={`当前负责人：${head.userNickname}`}
            leading={
              <Avatar source={{ uri: head.userAvatar }} name={head.userNickname} size={36} circle />
            }
          />
        </WithControl>
      )}
    </CandidateDialog>
  );
}

const memberToCandidate = (member: EnterpriseMember): MemberCandidate => ({
  id: member.userId,
  name: member.name,
  nickname: member.userNickname || member.name,
  avatar: member.userAvatar,
  phone: member.phone,
});
