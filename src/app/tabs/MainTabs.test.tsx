import { useRoute } from '@react-navigation/native';
import { act, render, screen, userEvent } from '@testing-library/react-native';
import { Text } from 'react-native';
import { setActivity } from '../../../test/doubles/activity';
import { travelTo } from '../../../test/zone';
import { queryClient } from '../../core/query/queryClient';
import { toClockTime } from '../../core/time/calendar';
import { AppNavigator } from '../AppNavigator';
import { routes } from '../routes';
import { stackScreens } from '../screens/stackScreens';
import { tabs } from './tabs';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../idle', () => ({ preloadWhenIdle: () => () => {} }));

const Clock = () => <Text>{`${useRoute().name} ${toClockTime(0)}`}</Text>;

test('after a journey the same tab is in front, and shows the time there', async () => {
  jest.spyOn(queryClient, 'prefetchQuery').mockResolvedValue();
  for (const tab of tabs) tab.screen = Object.assign(Clock, { preload: async () => {} });
  travelTo('Asia/Shanghai');
  await render(<AppNavigator screens={stackScreens({ MainTabs: routes.MainTabs })} missing="" />);
  await userEvent.press(await screen.findByText('通讯录'));
  await screen.findByText('AddressBook 08:00');
  await act(async () => {
    setActivity('background');
    travelTo('Asia/Tokyo');
    setActivity('active');
  });
  await screen.findByText('AddressBook 09:00');
});
