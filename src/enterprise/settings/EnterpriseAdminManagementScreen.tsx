/** Everybody sees who runs the organisation; only its owner changes that. */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useAuthStore } from '../../auth/authStore';
import type { ScreenProps } from '../../core/navigation/routes';
import type { EnterpriseMember, OrganizationAdminList } from '../../im/organizations/records';
import {
  Avatar,
  Button,
  confirm,
  FormColumn,
  GroupedScreen,
  ListRow,
  RowSection,
  Tag,
  TextButton,
  useAction,
} from '../../ui';
import { WithControl } from '../parts/Cards';
import { Loaded } from '../parts/Loaded';
import { AdminPicker } from './AdminPicker';
import { adminName, adminsQuery, setAdmin } from './admins';

type Props = ScreenProps<'EnterpriseAdminManagement'>;

export function EnterpriseAdminManagementScreen({ organizationId }: Props) {
  const query = useQuery(adminsQuery(organizationId));
  return (
    <GroupedScreen safeArea={false}>
      <Loaded query={query}>
        {list => <Admins organizationId={organizationId} list={list} />}
      </Loaded>
    </GroupedScreen>
  );
}

function Admins({ organizationId, list }: Props & { list: OrganizationAdminList }) {
  const { owner, admins } = list;
  const isOwner = useAuthStore(({ user }) => !!user?.username && user.username === owner.userId);
  const [isPicking, setIsPicking] = useState(false);
  const remove = useAction((admin: EnterpriseMember) => setAdmin(organizationId, admin, 0), {
    failure: '移除失败',
    hasNotice: true,
    itemOf: ({ id }) => id,
  });

  const askToRemove = async (admin: EnterpriseMember) => {
    const question = `确定移除「${adminName(admin)}」的管理员权限吗？`;
    if (await confirm('确认移除', question, { confirmText: '移除', danger: true })) {
      await remove.run(admin);
    }
  };

  return (
    <FormColumn>
      <RowSection title="企业主">
        <ListRow
          title={adminName(owner)}
          leading={<Avatar name={adminName(owner)} size={40} />}
          trailing={<Tag text="企业主" />}
        />
      </RowSection>
      <RowSection leadingWidth={40} title={`管理员 (${admins.length}人)`}>
        {admins.length === 0 && (
          <ListRow title="暂无管理员" subtitle={isOwner ? '点击下方按钮添加' : undefined} />
        )}
        {admins.map(admin => (
          <WithControl
            key={admin.id}
            control={
              isOwner && (
                <TextButton
                  title="移除"
                  accessibilityLabel={`移除管理员${admin.name || admin.userId}`}
                  danger
                  onPress={() => askToRemove(admin)}
                />
              )
            }
          >
            <ListRow
              title={adminName(admin)}
              leading={<Avatar name={adminName(admin)} size={40} />}
            />
          </WithControl>
        ))}
      </RowSection>
      {isOwner && <Button title="添加管理员" size="large" onPress={() => setIsPicking(true)} />}
      {isPicking && (
        <AdminPicker
          organizationId={organizationId}
          list={list}
          onClose={() => setIsPicking(false)}
        />
      )}
    </FormColumn>
  );
}
