/** The connection's surroundings on a real device. */
import { extractPureUserId } from '../core/ids';
import { uuid } from '../platform/crypto';
import { device } from '../platform/device';
import { connectTcp } from '../platform/tcp';
import { useAuthStore } from '../session/authStore';
import { messageOutboxDAO } from '../storage/messageOutboxDAO';
import { type Dependencies, systemClock } from './dependencies';

export const deviceDependencies: Dependencies = {
  connectTcp,
  clock: systemClock,
  random: Math.random,
  uuid,
  outbox: messageOutboxDAO,
  os: device.os,
  ownIds: () => {
    const { user } = useAuthStore.getState();
    return [extractPureUserId(user?.username), extractPureUserId(user?.id)];
  },
};
