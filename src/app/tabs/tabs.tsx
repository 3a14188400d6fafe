/** The tabs at the bottom, from left to right. */
import type { ComponentType } from 'react';
import { lazyScreen } from '../../ui/screens/lazyScreen';
import {
  ContactTabIcon,
  HomeTabIcon,
  MineTabIcon,
  type TabIconProps,
  WorkbenchTabIcon,
} from './tabIcons';

interface Tab {
  /** Part of the route contract: the banner stays away from "Home". */
  name: 'Home' | 'Workbench' | 'AddressBook' | 'Mine';
  label: string;
  icon: ComponentType<TabIconProps>;
  screen: ComponentType & { preload(): Promise<void> };
}

export const tabs: Tab[] = [
  {
    name: 'Home',
    label: '首页',
    icon: HomeTabIcon,
    screen: lazyScreen(async () => (await import('../../chat/list/ChatListScreen')).ChatListScreen),
  },
  {
    name: 'Workbench',
    label: '应用',
    icon: WorkbenchTabIcon,
    screen: lazyScreen(
      async () => (await import('../../company/workbench/WorkbenchScreen')).WorkbenchScreen,
    ),
  },
  {
    name: 'AddressBook',
    label: '通讯录',
    icon: ContactTabIcon,
    screen: lazyScreen(async () => (await import('../../contacts/ContactsScreen')).ContactsScreen),
  },
  {
    name: 'Mine',
    label: '我的',
    icon: MineTabIcon,
    screen: lazyScreen(async () => (await import('../../account/MineScreen')).MineScreen),
  },
];
