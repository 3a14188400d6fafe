import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { useEffect } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { enableScreens, screensEnabled } from 'react-native-screens';
import { useFriendStore } from '../../im/people/friendStore';
import { useAppTheme } from '../../ui';
import { preloadWhenIdle } from '../idle';
import { tabs } from './tabs';

const Tab = createBottomTabNavigator();

// In a browser the other tabs' content would else stay open to the keyboard and to screen readers.
if (!screensEnabled()) enableScreens();

export function MainTabs() {
  const { colors, spacing, typography } = useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const textScale = Math.max(1, useWindowDimensions().fontScale);
  const friendApplyCount = useFriendStore(state => state.friendApplyCount);
  useEffect(() => preloadWhenIdle(tabs.map(({ screen }) => screen)), []);

  return (
    <Tab.Navigator
      screenOptions={{
        headerShown: false,
        tabBarActiveTintColor: colors.action.accent,
        tabBarInactiveTintColor: colors.text.disabled,
        tabBarStyle: {
          height: 56 + bottom + spacing.space2 + (textScale - 1) * typography.tab.lineHeight,
          // Each item has five points of its own around it.
          paddingBottom: bottom + spacing.space1,
          backgroundColor: colors.surface.primary,
          borderTopColor: colors.border.default,
          borderTopWidth: StyleSheet.hairlineWidth,
          elevation: 0,
          shadowOpacity: 0,
        },
        tabBarAllowFontScaling: true,
        tabBarLabelStyle: { ...typography.tab, marginTop: spacing.space1 },
        tabBarBadgeStyle: {
          minWidth: 16 * textScale,
          height: 16 * textScale,
          borderRadius: 8 * textScale,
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
