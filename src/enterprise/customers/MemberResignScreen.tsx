/** Somebody leaves the current tenant, and a colleague gets their customers. */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useAuthStore } from '../../auth/authStore';
import type { ScreenProps } from '../../core/navigation/routes';
import type { EnterpriseMember } from '../../im/organizations/records';
import { BackButton, Empty, ListRow, QueryList, Screen, ScreenHeader, useAppTheme } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { Hint } from '../parts/Hint';
import { currentMembersQuery } from '../queries';
import { employeeName, previewQuery } from './customers';
import { HandOverPanel } from './HandOverPanel';

const NOBODY = <Empty title="成员列表为空" description="暂无在职成员" />;

const stillThere = (members: readonly EnterpriseMember[] = []) =>
  members.filter(member => !member.resigned);

export function MemberResignScreen({ orgId, orgName }: ScreenProps<'MemberResign'>) {
  const tenantId = useAuthStore(state => state.workspace.tenantId);
  // After a switch the members are another company's, and so must the name be.
  const isNamed = orgName && (!orgId || orgId === tenantId);
  return (
    <Screen safeArea={false}>
      <ScreenHeader title={isNamed ? `${orgName} · 离职处理` : '离职处理'} left={<BackButton />} />
      {tenantId ? <Resignation key={tenantId} tenantId={tenantId} /> : NOBODY}
    </Screen>
  );
}

function Resignation({ tenantId }: { tenantId: string }) {
  const { colors } = useAppTheme();
  const members = useQuery(currentMembersQuery(tenantId, '[MemberResign] load members failed'));
  const [leaver, setLeaver] = useState<EnterpriseMember>();
  const preview = useQuery(previewQuery(tenantId, leaver?.userId));

  return (
    <>
      <QueryList
        query={members}
        keyOf={member => member.id}
        arrange={stillThere}
        header={<Hint text="在职成员（点击选择离职对象）" />}
        empty={NOBODY}
        renderItem={member => {
          const isLeaver = member.id === leaver?.id;
          return (
            <ListRow
              title={employeeName(member)}
              subtitle={`客户数：${isLeaver ? (preview.data?.length ?? '…') : '点击查看'}`}
              trailing={<Icon name="logout" size={20} color={colors.icon.secondary} />}
              showChevron={false}
              selected={isLeaver}
              onPress={() => setLeaver(member)}
            />
          );
        }}
      />
      {leaver && (
        <HandOverPanel
          key={leaver.id}
          tenantId={tenantId}
          leaver={leaver}
          preview={preview}
          receivers={stillThere(members.data).filter(({ userId }) => userId !== leaver.userId)}
        />
      )}
    </>
  );
}
