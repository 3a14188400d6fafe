import {
  getCurrentRouteSnapshot,
  hasRoute,
  type NavigationContainer,
  navigateToChat,
  navigateToWebView,
  notifyNavigationReady,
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
