import {
  getCurrentRouteSnapshot,
  hasRoute,
  type NavigationContainer,
  navigateToChat,
  navigateToWebView,
  notifyNavigationReady,
  pushRoute,
  setNavigationRef,
  subscribeNavigationReady,
} from './navigation';

afterEach(() => setNavigationRef(null));

test('routes open once the navigator is ready, and not before', () => {
  const route = { name: 'ChatRoom', params: { sessionId: '7' } };
  const navigate = jest.fn();
  const container: NavigationContainer = {
    isReady: () => false,
    getCurrentRoute: () => route,
    getRootState: () => ({ routeNames: ['ChatRoom'] }),
    navigate,
  };
  setNavigationRef(container);
  navigateToChat(route.params);
  expect(navigateToWebView('https://a.example')).toBe(false);
  expect(getCurrentRouteSnapshot()).toBeUndefined();
  expect(hasRoute('ChatRoom')).toBe(false);
  expect(navigate).not.toHaveBeenCalled();

  setNavigationRef({ ...container, isReady: () => true });
  navigateToChat(route.params);
  expect(navigate).toHaveBeenCalledWith(route.name, route.params);
  expect(getCurrentRouteSnapshot()).toEqual(route);
  expect([hasRoute('ChatRoom'), hasRoute('TaskList')]).toEqual([true, false]);
});

test('a listener that is removed before its turn is not called', () => {
  const removed = jest.fn();
  const unsubscribe = [
    subscribeNavigationReady(() => unsubscribe[1]?.()),
    subscribeNavigationReady(removed),
  ];
  notifyNavigationReady();
  expect(removed).not.toHaveBeenCalled();
  unsubscribe[0]?.();
});

test('the second of two quick taps opens no second screen, but the way back and in again does', () => {
  const opened: string[] = [];
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute: () => ({ name: 'CloudNodeList', key: `${opened.length}` }),
    getRootState: () => undefined,
    navigate() {},
    dispatch: ({ payload }) => void opened.push(JSON.stringify(payload.params)),
  });
  const open = (userId: string) => pushRoute('CircleUser', { userId });
  open('7');
  open('7');
  expect(opened).toHaveLength(1);
  open('8');
  expect(opened).toHaveLength(2);
  // Back from there.
  opened.pop();
  open('8');
  expect(opened).toHaveLength(2);
});
