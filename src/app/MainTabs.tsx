import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useFriendStore } from '../im/friendStore';
import { useAppTheme } from '../ui';
import { tabs } from './tabs';

const Tab = createBottomTabNavigator();

export function MainTabs() {
  const { colors, spacing, typography } = useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const friendApplyCount = useFriendStore(state => state.friendApplyCount);

  return (
    <Tab.Navigator
      screenOptions={{
        headerShown: false,
        tabBarActiveTintColor: colors.action.accent,
        tabBarInactiveTintColor: colors.text.disabled,
        tabBarStyle: {
          height: 56 + bottom + spacing.space2,
          // Each item has five points of its own around it.
          paddingBottom: bottom + spacing.space1,
          backgroundColor: colors.surface.primary,
          borderTopColor: colors.border.default,
          borderTopWidth: StyleSheet.hairlineWidth,
          elevation: 0,
          shadowOpacity: 0,
        },
        tabBarLabelStyle: { ...typography.tab, marginTop: spacing.space1 },
        tabBarBadgeStyle: {
          minWidth: 16,
          height: 16,
          borderRadius: 8,
          paddingHorizontal: 3,
          overflow: 'hidden',
          backgroundColor: colors.status.danger,
          color: colors.text.inverse,
          fontSize: 10,
          lineHeight: 16,
          fontWeight: '600',
        },
      }}
    >
      {tabs.map(({ name, label, icon: Icon, screen }) => (
        <Tab.Screen
          key={name}
          name={name}
          component={screen}
          options={{
            tabBarLabel: label,
            tabBarIcon: props => <Icon {...props} />,
            tabBarBadge:
              name === 'AddressBook' && friendApplyCount > 0 ? friendApplyCount : undefined,
          }}
        />
      ))}
    </Tab.Navigator>
  );
}
