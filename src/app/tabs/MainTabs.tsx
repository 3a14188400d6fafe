import {
  type BottomTabBarButtonProps,
  createBottomTabNavigator,
} from '@react-navigation/bottom-tabs';
import { useEffect } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { enableScreens, screensEnabled } from 'react-native-screens';
import { queryClient } from '../../core/query/queryClient';
import { bannerQuery, MOBILE_NAVIGATION_SCENE } from '../../im/homeApi';
import { useFriendStore } from '../../im/people/friendStore';
import { useAppTheme } from '../../ui';
import { pressOnSpace } from '../../ui/keysAndMouse';
import { RoomBelow } from '../../ui/screens/roomBelow';
import { useTextScale } from '../../ui/text/useTextScale';
import { preloadWhenIdle } from '../idle';
import { OnThisClock } from '../screens/OnThisClock';
import { tabs } from './tabs';

const Tab = createBottomTabNavigator();

// In a browser the other tabs' content would else stay open to the keyboard and to screen readers.
if (!screensEnabled()) enableScreens();

export function MainTabs() {
  const { colors, spacing, typography } = useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const textScale = useTextScale();
  const friendApplyCount = useFriendStore(state => state.friendApplyCount);
  useEffect(() => preloadWhenIdle(tabs.map(({ screen }) => screen)), []);
  // Before the tab is opened: its tiles would move down under somebody's finger.
  useEffect(() => {
    for (const scene of Object.values(MOBILE_NAVIGATION_SCENE)) {
      void queryClient.prefetchQuery(bannerQuery(scene));
    }
  }, []);

  return (
    <Tab.Navigator
      // The tabs' own bar stands between them and the system's.
      screenLayout={({ children }) => (
        <RoomBelow value={0}>
          <OnThisClock>{children}</OnThisClock>
        </RoomBelow>
      )}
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
      {tabs.map(({ name, label, icon: Icon, screen }) => {
        const waiting =
          name === 'AddressBook' && friendApplyCount > 0 ? friendApplyCount : undefined;
        return (
          <Tab.Screen
            key={name}
            name={name}
            component={screen}
            options={({ navigation }) => ({
              tabBarLabel: label,
              tabBarIcon: props => <Icon {...props} />,
              tabBarButton: props => (
                <TabButton {...props} onSpace={() => navigation.navigate(name)} />
              ),
              tabBarBadge: waiting,
              tabBarAccessibilityLabel: waiting ? `${label}，${waiting} 条好友申请` : label,
            })}
          />
        );
      })}
    </Tab.Navigator>
  );
}

/** The library's own is a link in a browser, and deaf to the space bar. */
function TabButton(props: BottomTabBarButtonProps & { onSpace(): void }) {
  const { role, style, onPress, onSpace, children } = props;
  return (
    <Pressable
      role={role}
      aria-label={props['aria-label']}
      aria-selected={props['aria-selected']}
      onPress={onPress}
      {...pressOnSpace(onSpace)}
      style={[style, { outlineOffset: -2 }]}
    >
      {children}
    </Pressable>
  );
}
