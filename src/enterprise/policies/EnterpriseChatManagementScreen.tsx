import { useNavigation } from '@react-navigation/native';
import type { ScreenProps } from '../../core/navigation/routes';
import { FormColumn, GroupedScreen, RowSection } from '../../ui';
import { MenuRow } from '../parts/Cards';

const MENU = [
  { label: '敏感词管理', icon: 'alert-octagon-outline', route: 'EnterpriseSensitiveWords' },
  { label: '聊天记录设置', icon: 'message-text-outline', route: 'EnterpriseChatRetention' },
  { label: '消息管理设置', icon: 'tune-vertical', route: 'EnterpriseMessageSettings' },
  { label: '群聊管理设置', icon: 'account-group-outline', route: 'EnterpriseGroupChatSettings' },
] as const;

export function EnterpriseChatManagementScreen(props: ScreenProps<'EnterpriseChatManagement'>) {
  const navigation = useNavigation();
  const { organizationId } = props;
  return (
    <GroupedScreen safeArea={false}>
      <FormColumn>
        <RowSection leadingWidth={24}>
          {MENU.map(({ route, ...row }) => (
            <MenuRow
              key={route}
              {...row}
              onPress={() => navigation.navigate(route, { organizationId })}
            />
          ))}
        </RowSection>
      </FormColumn>
    </GroupedScreen>
  );
}
