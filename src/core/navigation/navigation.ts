/**
 * The way to the screens for code that has none. What is asked before the navigator is ready is
 * dropped; who must not lose it waits with `subscribeNavigationReady`.
 */

import { isHttpUrl } from '../webAddress';
import type { RouteName, RouteParams } from './routes';

export interface RouteSnapshot {
  /** Of this one opening of the screen. */
  key?: string;
  name: string;
  params?: object;
}

/** As much of the navigation container as is used here. */
export interface NavigationContainer {
  isReady(): boolean;
  getCurrentRoute(): RouteSnapshot | undefined;
  getRootState(): { routeNames: readonly string[] } | undefined;
  /** By name, since some of the routes asked for here may not exist yet. */
  navigate(name: string, params?: object): void;
  dispatch?(action: { type: 'PUSH'; payload: { name: string; params: object } }): void;
}

let container: NavigationContainer | null = null;
const readyListeners = new Set<() => void>();
const stateListeners = new Set<() => void>();

export function setNavigationRef(ref: NavigationContainer | null): void {
  container = ref;
}

export const isNavigationReady = () => container?.isReady() ?? false;

export const getCurrentRouteSnapshot = () =>
  isNavigationReady() ? container?.getCurrentRoute() : undefined;

/** Ask after an `await`: nobody is led away from where they have gone meanwhile. */
export function rememberRoute(): () => boolean {
  const before = getCurrentRouteSnapshot()?.key;
  return () => getCurrentRouteSnapshot()?.key === before;
}

export const notifyNavigationReady = () => notify(readyListeners);
export const notifyNavigationStateChanged = () => notify(stateListeners);
export const subscribeNavigationReady = (listener: () => void) => add(readyListeners, listener);
export const subscribeNavigationState = (listener: () => void) => add(stateListeners, listener);

/** Whether the app has this screen, for the person who is signed in. */
export const hasRoute = (name: string) =>
  isNavigationReady() && container?.getRootState()?.routeNames.includes(name) === true;

/** False, and nothing opens, when the navigator is not ready. */
export function openRoute(name: string, params?: object): boolean {
  if (!isNavigationReady()) return false;
  container?.navigate(name, params);
  return true;
}

/** Milliseconds. So long a slow phone takes to open a screen, and the one beneath still takes taps. */
const OPENING = 1000;
let opened = { what: '', at: 0, isInFront: () => false };

/**
 * Above the current screen also when that is of the same route, so that the way back leads to it. The
 * second of two quick taps opens nothing more.
 */
export function pushRoute<Name extends RouteName>(name: Name, params: RouteParams[Name] & object) {
  if (!isNavigationReady()) return;
  const what = JSON.stringify([name, params]);
  if (what === opened.what && Date.now() - opened.at < OPENING && opened.isInFront()) return;
  container?.dispatch?.({ type: 'PUSH', payload: { name, params } });
  opened = { what, at: Date.now(), isInFront: rememberRoute() };
}

/** For what must not get lost while the app starts. */
export function openRouteWhenReady(name: string, params?: object): void {
  if (openRoute(name, params)) return;
  const unsubscribe = subscribeNavigationReady(() => {
    unsubscribe();
    openRoute(name, params);
  });
}

export const navigateToChat = (params: RouteParams['ChatRoom']) => openRoute('ChatRoom', params);

/** Places a call. */
export const navigateToCall = (params: {
  remoteUserId: string;
  remoteUserName?: string;
  remoteUserAvatar?: string;
  callType: 'audio' | 'video';
  callMode?: string;
  groupId?: string;
  participantIds?: string[];
  participantNames?: string[];
}) => openRoute('CallScreen', params);

/** Shows the call that the call store holds: one that is ringing. */
export const navigateToCallEmpty = () => openRoute('CallScreen');

/** It may be asked for in another document, which stays beneath it. */
export const navigateToCloudEditor = (
  nodeId: string,
  place?: Omit<RouteParams['CloudEditor'], 'nodeId'>,
) => pushRoute('CloudEditor', { nodeId, ...place });

export const navigateToCompany = () => openRoute('Company');

export const navigateToIncomingShare = (taskId: string) =>
  openRoute('ShareConversationPicker', { taskId });

export const navigateToScheduleEdit = (params: object) => openRoute('ScheduleEdit', params);

export const navigateToWebView = (
  url: string,
  title?: string,
  saasToken?: string,
  tenantId?: string,
) => openRoute('WebView', { url, title, saasToken, tenantId });

/** Opens a link of a message, a card or an article. Anything that is no web address is ignored. */
export function openCardUrl(address: string, saasToken?: string, tenantId?: string): void {
  const url = address.trim();
  if (isHttpUrl(url)) navigateToWebView(url, undefined, saasToken, tenantId);
}

function add(listeners: Set<() => void>, listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** Whoever is removed before their turn is not called: the set itself is walked, not a copy. */
function notify(listeners: Set<() => void>): void {
  for (const listener of listeners) listener();
}
