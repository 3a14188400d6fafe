/** The way into the administration. It asks for no role: the server refuses what isn't allowed. */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import type { MyOrganization } from '../../im/organizations/records';
import { showAlert } from '../../platform/dialogs/alert';
import { BackButton, GroupedScreen, PageSpinner, RowSection, ScreenHeader } from '../../ui';
import { CardColumn, MenuRow } from '../parts/Cards';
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

type Entry = (typeof MENU)[keyof typeof MENU][number];

export function ManageEnterpriseScreen() {
  const navigation = useNavigation();
  const [answer, setAnswer] = useState<{ selected: MyOrganization | undefined }>();
  // No query: moving to the organisation empties those, and would have it asked for again.
  useEffect(() => {
    void selectOrganization().then(selected => setAnswer({ selected }));
  }, []);

  const open = ({ route }: Entry) => {
    if (!answer?.selected) return showAlert('提示', '请先选择企业');
    const { organizationId, name } = answer.selected;
    const params = { organizationId, organizationName: name || undefined };
    navigation.navigate(route, params);
  };

  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader
        title={answer?.selected?.organizationName || '部门管理'}
        left={<BackButton />}
      />
      {answer ? (
        <CardColumn>
          {Object.entries(MENU).map(([title, entries]) => (
            <RowSection leadingWidth={24} key={title} title={title}>
              {entries.map(entry => (
                <MenuRow key={entry.route} {...entry} onPress={() => open(entry)} />
              ))}
            </RowSection>
          ))}
        </CardColumn>
      ) : (
        <PageSpinner size="large" />
      )}
    </GroupedScreen>
  );
}
