/** The departments and members of an organisation, one level at a time. */
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ownUserId } from '../../auth/ownUser';
import type { ScreenProps } from '../../core/navigation/routes';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import type { EnterpriseMember } from '../../im/organizations/records';
import {
  AppText,
  type AppTheme,
  choose,
  QueryFallback,
  Screen,
  ScreenHeader,
  TextButton,
  useAction,
  useThemedStyles,
} from '../../ui';
import { enterTenant, isInTenant, useOrganization } from '../enterpriseOrg';
import { departmentsQuery, membersQuery, organizationQuery } from '../queries';
import { DepartmentBreadcrumb } from './DepartmentBreadcrumb';
import { BatchMoveMembersModal, BatchSetMemberInfoModal } from './dialogs/batchDialogs';
import { AddDepartmentModal, RenameDepartmentModal } from './dialogs/nameDialogs';
import { SetDepartmentHeadModal } from './dialogs/SetDepartmentHeadModal';
import { LevelList } from './LevelList';
import { contentOf, isManager, ROOT } from './tree';

type Dialog = 'add' | 'rename' | 'setHead' | 'batchMove' | 'batchSetInfo';

const chooseDialog = ({ isDepartment }: { isDepartment: boolean }) =>
  choose<Dialog>('更多管理', [
    { value: 'rename', label: '修改当前部门名称', icon: 'pencil-outline', disabled: !isDepartment },
    { value: 'setHead', label: '设置部门负责人', icon: 'account-tie', disabled: !isDepartment },
    { value: 'batchMove', label: '批量移动成员', icon: 'account-switch' },
    { value: 'batchSetInfo', label: '批量设置成员信息', icon: 'account-edit' },
  ]);

export function EnterpriseContactsScreen(props: ScreenProps<'EnterpriseContacts'>) {
  const organization = useOrganization(props);
  return <Directory key={organization.organizationId} {...organization} />;
}

function Directory({ organizationId, ...known }: ReturnType<typeof useOrganization>) {
  const styles = useThemedStyles(createStyles);
  const navigation = useNavigation();
  const departments = useQuery(departmentsQuery(organizationId));
  const members = useQuery(membersQuery(organizationId));
  useRefetchOnFocus(departments, members);
  const detail = useQuery(organizationQuery(organizationId)).data;
  // Since the screen before this one was opened it may have been renamed.
  const organizationName = detail?.name || known.organizationName;
  const missing = [departments, members].filter(query => query.isEnabled && !query.data);

  const [path, setPath] = useState([ROOT]);
  const [dialog, setDialog] = useState<Dialog>();
  const level = path.at(-1) ?? ROOT;
  const departmentWith = (id: string) => departments.data?.find(one => one.id === id);
  const department = departmentWith(level.id);
  const content = useMemo(
    () => contentOf(level.id, departments.data ?? [], members.data ?? []),
    [level.id, departments.data, members.data],
  );

  const staff = content.members.filter(({ resigned }) => !resigned);

  const openMember = (member: EnterpriseMember) => {
    const departmentName = departmentWith(member.departmentId)?.name || organizationName;
    navigation.navigate('EnterpriseMemberEdit', { member, departmentName, organizationName });
  };

  // A resignation works on the session's tenant and can't be undone: that must be the one shown.
  // The server's id comes first, since the screen's may be the company's.
  const orgId = detail?.id || organizationId;
  const openResignation = useAction(async () => isInTenant(orgId) || enterTenant(orgId), {
    failure: '请稍后重试',
    hasNotice: true,
    onDone(isThere) {
      if (isThere) navigation.navigate('MemberResign', { orgId, orgName: organizationName });
    },
  });

  const common = { visible: true, organizationId, onClose: () => setDialog(undefined) };
  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title="管理通讯录"
        right={<TextButton title="关闭" onPress={() => navigation.goBack()} />}
      />
      <AppText variant="footnote" tone="tertiary" numberOfLines={1} style={styles.organization}>
        {organizationName}
      </AppText>
      <DepartmentBreadcrumb
        path={path}
        onSelect={id => setPath(path.slice(0, path.findIndex(passed => passed.id === id) + 1))}
      />
      {missing[0] ? (
        <QueryFallback
          query={{ ...missing[0], refetch: () => missing.map(query => query.refetch()) }}
        />
      ) : (
        <LevelList
          key={level.id}
          content={content}
          onDepartment={next => setPath([...path, next])}
          onMember={openMember}
        />
      )}
      <View style={styles.footer}>
        <TextButton
          title="添加成员"
          onPress={() =>
            navigation.navigate('InviteToCompany', { organizationId, organizationName })
          }
        />
        <TextButton title="添加部门" onPress={() => setDialog('add')} />
        <TextButton
          title="更多管理"
          onPress={async () => setDialog(await chooseDialog({ isDepartment: !!department }))}
        />
        {isManager(ownUserId(), detail?.userId, members.data ?? []) && (
          <TextButton title="离职处理" onPress={() => openResignation.run()} />
        )}
      </View>

      <AddDepartmentModal
        {...common}
        visible={dialog === 'add'}
        // Its answer may come when another dialog is open.
        onClose={() => setDialog(open => (open === 'add' ? undefined : open))}
        parentId={level === ROOT ? undefined : level.id}
      />
      {dialog === 'rename' && (
        <RenameDepartmentModal
          {...common}
          deptId={level.id}
          currentName={level.name}
          onRenamed={name => setPath([...path.slice(0, -1), { ...level, name }])}
        />
      )}
      {dialog === 'setHead' && department && (
        <SetDepartmentHeadModal {...common} department={department} members={staff} />
      )}
      {dialog === 'batchMove' && (
        <BatchMoveMembersModal
          {...common}
          currentDepartmentId={level.id}
          members={staff}
          departments={departments.data ?? []}
        />
      )}
      {dialog === 'batchSetInfo' && <BatchSetMemberInfoModal {...common} members={staff} />}
    </Screen>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    organization: { flexShrink: 0, marginTop: -spacing.space3, paddingHorizontal: spacing.space4 },
    footer: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'space-around',
      paddingVertical: spacing.space1,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border.default,
    },
  });
