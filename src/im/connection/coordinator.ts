/** The app's one connection: made here, wired to the stores, and kept up while the app is in front. */
import { useEffect } from 'react';
import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { refreshUserProfile } from '../../auth/profile';
import { authSessionManager } from '../../auth/sessionManager';
import { registerSignOutStep } from '../../auth/signOut';
import { coalesced } from '../../core/async/coalesced';
import { getCurrentConfig } from '../../core/config';
import { onOtherNetwork } from '../../core/device/otherNetwork';
import { syncEmitter } from '../../core/events';
import { logDebug, logError, logWarn } from '../../core/log';
import { asFields, asText } from '../../core/read';
import { reachability } from '../../platform/network/reachability';
import { appActivity } from '../../platform/system/activity';
import { sqliteService, syncDAO } from '../../storage';
import type { SessionCommandType } from '../../storage/sync/syncDAO';
import { syncRuntime } from '../../storage/sync/syncRuntime';
import { useCsStore } from '../customerService/csStore';
import { refreshGroups } from '../groups/groupSync';
import { sendGroupTags } from '../groups/groupTags';
import { handleCallSignal } from '../handlers/calls';
import { handleGroupPush } from '../handlers/groups';
import { createMessageHandler } from '../handlers/messages';
import { handleMessagePage, handleSessionPage } from '../handlers/pageHandlers';
import { handleFriendPush, handleProfilePush } from '../handlers/people';
import { applyMessageAck, applyMessageFailure, applyReceipt } from '../handlers/receipts';
import { finishDeletions, hideDeletedPreviews } from '../messages/deletions';
import { tellWhenFull } from '../messages/fullDevice';
import { refreshFriendApplyCount, refreshFriends } from '../people/friendSync';
import { TCPConnectionManager } from './connection';
import { systemClock } from './dependencies';
import { deviceDependencies } from './device';
import { isTransientSocketError } from './errors';
import { TypeuEnum } from './protocol';
import { Readiness } from './readiness';

const { tcpHost, tcpPort, ...options } = getCurrentConfig();
const manager = new TCPConnectionManager(
  { ...options, host: tcpHost, port: tcpPort },
  deviceDependencies,
);

/** Everything that can be asked of the server over the connection. */
export const getGlobalTCPManager = () => manager;

const holds = new Set<object>();

/** Keeps the connection up in the background too, until the returned function is called. */
export function stayConnected(): () => void {
  const hold = {};
  holds.add(hold);
  return () => {
    const letGo = () => {
      holds.delete(hold);
      closeUnlessWanted();
    };
    // What was said last still has to go out, and is there before this is answered. A timer would not
    // end on Android behind another app, where a connected phone gets no notifications.
    synchronise().then(letGo, letGo);
  };
}

const isWanted = () => appActivity.current() === 'active' || holds.size > 0;

function closeUnlessWanted(): void {
  if (!isWanted() && manager.getState() !== 'disconnected') manager.disconnect();
}

/** Empty while nobody can be online: signed out, without database, or in the background. */
const onlineUserId = () => (sqliteService.isReady() && isWanted() ? ownUserId() : '');

/** Each message hints at changes, and each run sends again whatever command has no answer yet. */
const synchronise = coalesced(async () => {
  try {
    await syncRuntime.run();
    await hideDeletedPreviews();
  } catch (error) {
    tellWhenFull(error);
    throw error;
  }
});

const readiness = new Readiness(
  manager,
  {
    userId: onlineUserId,
    accessToken: options => authSessionManager.getValidAccessToken(options),
    async bindCursor(userId) {
      await syncDAO.ensureCursorOwner(userId);
      await finishDeletions(userId);
    },
    syncDelta: synchronise,
    catchUp,
  },
  systemClock,
);

/** What the stores show from REST services may have changed while nobody pushed it. */
function catchUp(): void {
  const load = (what: string, loading: Promise<unknown>) =>
    loading.catch(error => logWarn(`[TCP] Refresh of ${what} after login failed:`, error));
  load('friends', refreshFriends());
  load('friend requests', refreshFriendApplyCount());
  load('groups', refreshGroups());
  load('own profile', refreshUserProfile());
  load('customer service', useCsStore.getState().refresh());
  sendGroupTags();
  syncEmitter.emit('backOnline');
}

/** The user's changes of a conversation: stored, and sent until the server confirms them. */
const sessionCommands = {
  syncSessionRead: kept(TypeuEnum.SESSION_READ_SYNC, 'read'),
  syncSessionPreference: kept(TypeuEnum.SESSION_PREF_SYNC, 'preference'),
  syncSessionDelete: kept(TypeuEnum.SESSION_DELETE_SYNC, 'delete'),
};

function kept(typeu: SessionCommandType, name: string) {
  return (payload: object): void =>
    void syncRuntime
      .enqueueSessionCommand(typeu, payload)
      .catch(error => logWarn(`[sync] failed to queue ${name} command`, error));
}

/** For screens that live on the connection: showing one brings a lost connection back at once. */
export function useTCPConnection(): typeof sessionCommands {
  useEffect(() => {
    startConnection();
    void readiness.ensureReady();
  }, []);
  return sessionCommands;
}

let isStarted = false;

/** From the first call on the connection follows sign-in, activity and network by itself. */
export function startConnection(): void {
  if (isStarted) return;
  isStarted = true;
  syncRuntime.start(manager);
  listenToServer();
  followUser();
  followActivity();
  followNetwork();
  void readiness.ensureReady();
}

function listenToServer(): void {
  const messages = createMessageHandler(manager);
  manager.on('message', messages.receive);
  manager.on('messageAck', ({ fp, msgSeq }) => {
    logDebug(`[TCP] Message ACK received for fp=${fp}, msgSeq=${msgSeq}`);
    applyMessageAck(fp, msgSeq)
      .then(takeChanges)
      .catch(error => logError('[TCP] Failed to apply message ACK:', error));
  });
  manager.on('groupMessageAck', fp => {
    applyReceipt(fp)
      .then(isCompleted => isCompleted && takeChanges())
      .catch(error => logError('[TCP] Failed to apply receipt:', error));
  });
  manager.on('messageFailed', fp => {
    logDebug(`[TCP] Message ${fp} failed`);
    applyMessageFailure(fp).catch(error =>
      logError('[TCP] Failed to apply message failure:', error),
    );
  });
  manager.on('groupEvent', event => {
    const isRecall = event.typeu === TypeuEnum.MESSAGE_RECALL;
    const fingerprint = isRecall && asText(asFields(event.data).fp);
    if (fingerprint) messages.recall(fingerprint);
    else handleGroupPush(event, manager);
  });
  manager.on('friendEvent', event => handleFriendPush(event, manager));
  manager.on('profileEvent', handleProfilePush);
  manager.on('callSignal', handleCallSignal);
  manager.on('sessionSync', data => handleSessionPage(data, manager));
  manager.on('messageSync', handleMessagePage);
  manager.on('csSessionState', data =>
    useCsStore.getState().applyPush(asFields(data).value ?? data),
  );
  manager.on('syncHint', takeChanges);
  manager.on('error', error => {
    if (isTransientSocketError(error)) logWarn('[TCP] Transient error:', error);
    else logError('[TCP] Error:', error);
  });
}

/** Also after an own message: its place among the others is known to the server alone. */
function takeChanges(): void {
  synchronise().catch(error => logWarn('[TCP] Realtime delta convergence failed:', error));
}

function followUser(): void {
  syncEmitter.on('dbInitialized', () => void readiness.ensureReady());
  let userId = ownUserId();
  useAuthStore.subscribe(() => {
    if (ownUserId() === userId) return;
    userId = ownUserId();
    // A connection belongs to whoever logged in on it.
    manager.disconnect();
    void readiness.ensureReady();
  });
}

/** In the background the push service takes over. */
function followActivity(): void {
  appActivity.subscribe(state => {
    if (state === 'active') void readiness.ensureReady();
    else closeUnlessWanted();
  });
}

function followNetwork(): void {
  let wasLost = false;
  reachability.subscribe(({ isConnected, isInternetReachable }) => {
    const isLost = isConnected === false || isInternetReachable === false;
    // A network that comes back is a reason not to wait for the next attempt.
    if (wasLost && !isLost && !manager.isConnected() && onlineUserId()) manager.forceReconnect();
    wasLost = isLost;
  });
  onOtherNetwork(() => {
    if (manager.isLoggedIn && onlineUserId()) manager.forceReconnect();
  });
}

registerSignOutStep(
  '连接',
  () => {
    manager.disconnect();
    manager.purgePendingState();
  },
  'first',
);
