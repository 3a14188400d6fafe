/** One member. Department and headship are sent at once, so there is nothing to save or cancel. */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { ScreenProps } from '../../core/navigation/routes';
import type { Department } from '../../im/organizations/records';
import {
  BackButton,
  Empty,
  FormColumn,
  GroupedScreen,
  ListRow,
  QueryList,
  RowSection,
  ScreenHeader,
  SwitchRow,
  Tag,
  useAction,
} from '../../ui';
import { ValueRow } from '../parts/Cards';
import { DialogFrame } from '../parts/DialogFrame';
import { PickRow } from '../parts/PickRow';
import { departmentsQuery } from '../queries';
import { changeMember, setHead } from './changes';

type Props = ScreenProps<'EnterpriseMemberEdit'>;

export function EnterpriseMemberEditScreen(props: Props) {
  const { member, organizationName } = props;
  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader title="编辑成员" left={<BackButton />} />
      <FormColumn>
        <RowSection>
          <ValueRow label="姓名" value={member.userNickname} />
          <ValueRow label="账号" value={member.userId} />
          <ValueRow label="别名" placeholder="选填" />
          <ValueRow label="性别" placeholder="未设置" />
        </RowSection>
        <RowSection>
          <ValueRow label="手机" value={member.phone} placeholder="选填" />
          <ValueRow label="邮箱" placeholder="选填" />
          <ValueRow label="地址" placeholder="选填" />
        </RowSection>
        <RowSection>
          <ValueRow label="职务" placeholder="选填" />
        </RowSection>
        <DepartmentCards key={member.id} {...props} />
        <RowSection title="对外信息">
          <ValueRow label="企业简称" placeholder={organizationName} />
          <ValueRow label="视频号" placeholder="选填视频号" />
        </RowSection>
      </FormColumn>
    </GroupedScreen>
  );
}

function DepartmentCards({ member, departmentName, organizationName }: Props) {
  const { userId, organizationId } = member;
  const departments = useQuery(departmentsQuery(organizationId));
  const [departmentId, setDepartmentId] = useState(member.departmentId);
  const [isPicking, setIsPicking] = useState(false);
  const current = departments.data?.find(department => department.id === departmentId);
  const isHead = current?.userId === userId;
  const shownName = current?.name ?? departmentName;

  const move = useAction((departmentId: string) => changeMember(member, { departmentId }), {
    failureTitle: '设置部门失败',
    failure: '请稍后重试',
    onDone(_, targetId) {
      setDepartmentId(targetId);
      setIsPicking(false);
    },
  });
  const changeHead = useAction(
    (department: Department, headId: string) => setHead(organizationId, department, headId),
    { failureTitle: '设置负责人失败', failure: '请稍后重试' },
  );

  return (
    <>
      <RowSection title="部门">
        <ListRow title={shownName} subtitle={organizationName} trailing={<Tag text="主部门" />} />
        <ListRow title="设置部门" onPress={() => setIsPicking(true)} />
      </RowSection>
      <RowSection>
        <SwitchRow
          label="部门负责人"
          value={isHead}
          disabled={!current || changeHead.isBusy}
          onValueChange={isOn => current && changeHead.run(current, isOn ? userId : '')}
        />
        {isHead && (
          <ListRow
            title={shownName}
            subtitle={organizationName}
            trailing={<Tag text="负责部门" />}
          />
        )}
      </RowSection>
      <DialogFrame
        visible={isPicking}
        title="选择部门"
        cancelLabel="关闭部门选择"
        onClose={() => setIsPicking(false)}
      >
        <QueryList
          query={departments}
          keyOf={department => department.id}
          empty={<Empty title="暂无可选部门" />}
          renderItem={department => (
            <PickRow
              title={department.name}
              accessibilityLabel={`选择部门 ${department.name}`}
              selected={department.id === departmentId}
              disabled={move.isBusy}
              onPress={() => move.run(department.id)}
            />
          )}
        />
      </DialogFrame>
    </>
  );
}
