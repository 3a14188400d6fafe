/** The way into the administration. It asks for no role: the server refuses what isn't allowed. */
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import type { MyOrganization } from '../../im/organizations/records';
import { BackButton, Empty, FormColumn, GroupedScreen, RowSection, ScreenHeader } from '../../ui';
import { NO_ORGANIZATION } from '../enterpriseOrg';
import { MenuRow } from '../parts/Cards';
import { Loaded } from '../parts/Loaded';
import { FOR_ONE_VISIT, organizationQuery } from '../queries';
import { selectOrganization } from './selectOrganization';

const MENU = {
  通讯录: [
    { label: '成员与部门管理', icon: 'account-network-outline', route: 'EnterpriseContacts' },
  ],
  应用: [
    { label: '应用管理', icon: 'view-grid-outline', route: 'EnterpriseAppManagement' },
    { label: '工作台显示', icon: 'view-dashboard-outline', route: 'EnterpriseWorkbenchDisplay' },
  ],
  企业设置: [
    { label: '企业信息', icon: 'office-building-outline', route: 'EnterpriseInfo' },
    { label: '聊天管理', icon: 'message-outline', route: 'EnterpriseChatManagement' },
    { label: '设置管理员', icon: 'account-cog-outline', route: 'EnterpriseAdminManagement' },
  ],
} as const;

export function ManageEnterpriseScreen() {
  const navigation = useNavigation();
  const selection = useQuery({
    queryKey: ['enterprise', 'selection'],
    queryFn: selectOrganization,
    ...FOR_ONE_VISIT,
  });
  const selected = selection.data;
  // Whoever had none may come back from choosing one.
  useRefetchOnFocus({ isStale: selected === null, refetch: selection.refetch });
  // It may be renamed from here.
  const { data: detail } = useQuery(organizationQuery(selected?.organizationId ?? NO_ORGANIZATION));

  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader
        title={detail?.name || selected?.organizationName || '部门管理'}
        left={<BackButton />}
      />
      <Loaded query={selection}>
        {organization =>
          organization ? (
            <Menu {...organization} name={detail?.name || organization.name} />
          ) : (
            <Empty
              icon="office-building-outline"
              title="请先选择企业"
              description="切换到企业工作空间后，即可在此管理。"
              buttonText="去选择"
              onButtonPress={() => navigation.navigate('Company')}
            />
          )
        }
      </Loaded>
    </GroupedScreen>
  );
}

function Menu({ organizationId, name }: MyOrganization) {
  const navigation = useNavigation();
  const params = { organizationId, organizationName: name || undefined };
  return (
    <FormColumn>
      {Object.entries(MENU).map(([title, entries]) => (
        <RowSection leadingWidth={24} key={title} title={title}>
          {entries.map(({ route, ...entry }) => (
            <MenuRow key={route} {...entry} onPress={() => navigation.navigate(route, params)} />
          ))}
        </RowSection>
      ))}
    </FormColumn>
  );
}
