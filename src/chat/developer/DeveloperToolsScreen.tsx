import { useNavigation } from '@react-navigation/native';
import { ScrollView } from 'react-native';
import { GroupedScreen, ListRow, RowSection, useAppTheme } from '../../ui';
import { Icon } from '../../ui/icons/Icon';

const TOOLS = [
  {
    route: 'MessageExample',
    icon: 'message-text-outline',
    title: '消息示例',
    description: '查看所有消息类型的渲染效果和数据格式',
  },
  {
    route: 'FeishuMessageExample',
    icon: 'cards-outline',
    title: '飞书消息示例',
    description: '集中查看飞书卡片消息、组件和配置格式',
  },
  {
    route: 'MallMessageExample',
    icon: 'storefront-outline',
    title: '商城消息示例',
    description: '查看订单、物流、库存、统计和资金通知',
  },
] as const;

export function DeveloperToolsScreen() {
  const navigation = useNavigation();
  const { spacing } = useAppTheme();
  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={{ padding: spacing.space4 }}>
        <RowSection leadingWidth={24} title="消息相关">
          {TOOLS.map(({ route, icon, title, description }) => (
            <ListRow
              key={route}
              title={title}
              subtitle={description}
              leading={<Icon name={icon} />}
              onPress={() => navigation.navigate(route)}
            />
          ))}
        </RowSection>
      </ScrollView>
    </GroupedScreen>
  );
}
