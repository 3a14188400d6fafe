import {
  CommonActions,
  type NavigationProp,
  StackActions,
  useNavigation,
} from '@react-navigation/native';
import { act, fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { useState } from 'react';
import { Text, TextInput } from 'react-native';
import { setActivity } from '../../test/doubles/activity';
import { travelTo } from '../../test/zone';
import { attendanceRoutes } from '../attendance/routes';
import { useAuthStore } from '../auth/authStore';
import { atCompany } from '../auth/workspace/currentWorkspace';
import { callsRoutes } from '../calls/routes';
import { chatRoutes } from '../chat/routes';
import { getCurrentRouteSnapshot, openRoute } from '../core/navigation/navigation';
import { useHandBack, useHandedBack } from '../core/navigation/results';
import type { ScreenProps } from '../core/navigation/routes';
import { toClockTime } from '../core/time/calendar';
import { OverlayHost } from '../ui';
import { AppNavigator } from './AppNavigator';
import { stackScreens } from './screens/stackScreens';

jest.mock('../platform/system/activity', () => require('../../test/doubles/activity'));
jest.mock('./idle', () => ({ preloadWhenIdle: () => () => {} }));

const taken = jest.fn();

/** The phones' engine notices another zone only when it is asked about a time that it has not met. */
function landIn(zone: string): void {
  const { getHours, getTimezoneOffset } = Date.prototype;
  const before = new Date().getTimezoneOffset();
  travelTo(zone);
  const offset = jest.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(before);
  jest.spyOn(Date.prototype, 'getHours').mockImplementation(function (this: Date) {
    if (this.getFullYear() >= 2030) offset.mockImplementation(getTimezoneOffset);
    return getHours.call(this);
  });
}

function Room({ sessionId, isGroup, scrollToMessageId }: ScreenProps<'ChatRoom'>) {
  useHandedBack('scrollToMessageId', scrollToMessageId, taken);
  if (sessionId === 'broken') throw new Error('cannot be drawn');
  return <Text>{`${isGroup ? 'group' : 'person'} ${sessionId}`}</Text>;
}

const Home = () => (
  <>
    <Text>home</Text>
    <Text>{toClockTime(Date.UTC(2026, 0))}</Text>
  </>
);

function Picker() {
  const handBack = useHandBack('ChatRoom');
  return <Text onPress={() => handBack({ scrollToMessageId: 'found' })}>pick</Text>;
}

let calls = 0;

/** Places a call when it opens. */
function Talk() {
  const [number] = useState(() => ++calls);
  return <Text>{`call ${number}`}</Text>;
}

let form: NavigationProp<ReactNavigation.RootParamList>;

/** It asks a server for something, which answers whenever it likes. */
function SlowForm() {
  form = useNavigation();
  return <Text>form</Text>;
}

const screens = stackScreens({
  MainTabs: { load: async () => Home },
  ChatRoom: { ...chatRoutes.ChatRoom, load: async () => Room },
  CallScreen: { ...callsRoutes.CallScreen, load: async () => Talk },
  Settings: { load: async () => Picker },
  NotificationSettings: { load: async () => SlowForm },
  AttendanceManagement: {
    ...attendanceRoutes.AttendanceManagement,
    load: async () => () => <TextInput accessibilityLabel="考勤组名称" />,
  },
});

const open = (name: string, params?: object) => act(async () => openRoute(name, params));

beforeEach(async () => {
  travelTo('Asia/Shanghai');
  await render(
    <AppNavigator screens={screens} missing="暂不支持打开该页面">
      <OverlayHost />
    </AppNavigator>,
  );
  await screen.findByText('home');
});

test.each([
  [{ sessionId: 17, isGroup: 'true' }, 'group 17'],
  [{ sessionId: '17-4' }, 'person 17'],
])('the parameters %j open %s', async (params, shown) => {
  await open('ChatRoom', params);
  expect(await screen.findByText(shown)).toBeOnTheScreen();
});

test.each([
  [undefined, '内容不存在'],
  [{ sessionId: {} }, '内容不存在'],
  [{ sessionId: 'broken' }, '页面出错了'],
])('with %j the screen says %s and has a way back', async (params, notice) => {
  jest.spyOn(console, 'error').mockImplementation(() => {});
  await open('ChatRoom', params);
  await screen.findByText(notice);
  await userEvent.press(screen.getByRole('button', { name: '返回' }));
  expect(getCurrentRouteSnapshot()?.name).toBe('MainTabs');
});

test('a screen that the app does not have is refused in words', async () => {
  await open('Nowhere');
  expect(await screen.findByText('暂不支持打开该页面')).toBeOnTheScreen();
  expect(getCurrentRouteSnapshot()?.name).toBe('MainTabs');
});

test('a picker hands its result back once, and the other parameters stay', async () => {
  await open('ChatRoom', { sessionId: '17' });
  await screen.findByText('person 17');
  await open('Settings');
  await userEvent.press(await screen.findByText('pick'));
  expect(taken.mock.calls).toEqual([['found']]);
  expect(getCurrentRouteSnapshot()?.params).toEqual({ sessionId: '17' });
});

test.each([
  ['goes back', CommonActions.goBack(), ['MainTabs', 'Settings', 'ChatRoom']],
  ['goes back with its opener', StackActions.pop(2), ['MainTabs', 'ChatRoom']],
  ['goes home', StackActions.popToTop(), ['MainTabs', 'ChatRoom']],
  ['goes back to a screen', StackActions.popTo('MainTabs'), ['MainTabs', 'ChatRoom']],
  [
    'makes room for another',
    StackActions.replace('AttendanceManagement'),
    ['MainTabs', 'Settings', 'AttendanceManagement', 'ChatRoom'],
  ],
  [
    'leads on',
    CommonActions.navigate('AttendanceManagement'),
    ['MainTabs', 'Settings', 'NotificationSettings', 'ChatRoom'],
  ],
])('a form that %s late leaves the chat above it alone', async (_, step, left) => {
  await open('Settings');
  await open('NotificationSettings');
  await screen.findByText('form');
  await open('ChatRoom', { sessionId: '17' });
  await act(async () => form.dispatch(step));
  expect(form.getState()?.routes.map(({ name }) => name)).toEqual(left);
  // Its second answer finds it gone.
  await act(async () => form.dispatch(step));
  expect(form.getState()?.routes.map(({ name }) => name)).toEqual(left);
});

test('after a journey the screens show the time there, what is being written stays, and a call goes on', async () => {
  const shown = (time: string) => screen.findByText(time, { includeHiddenElements: true });
  await shown('08:00');
  await open('AttendanceManagement');
  const field = await screen.findByLabelText('考勤组名称');
  // Rises from the field on a phone.
  if (field.parent) await fireEvent(field.parent, 'focus');
  await userEvent.type(field, '夜班');
  await open('CallScreen');
  await screen.findByText('call 1');
  await act(async () => {
    setActivity('background');
    landIn('Europe/London');
    setActivity('active');
  });
  await shown('00:00');
  expect(screen.getByText('call 1')).toBeOnTheScreen();
  expect(field).toHaveDisplayValue('夜班');
  expect(field).toBeOnTheScreen();
});

test('what was entered for one company is gone in the next', async () => {
  const work = (tenantId: string) =>
    act(async () => useAuthStore.setState({ workspace: atCompany({ tenantId }) }));
  await work('1001');
  await open('AttendanceManagement');
  const field = await screen.findByLabelText('考勤组名称');
  await userEvent.type(field, '夜班');
  await work('1002');
  expect(field).not.toBeOnTheScreen();
  expect(screen.getByLabelText('考勤组名称')).toBeOnTheScreen();
});
