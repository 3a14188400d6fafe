/** The connection's surroundings on a real device. */

import { useAuthStore } from '../../auth/authStore';
import { extractPureUserId } from '../../core/ids';
import { connectTcp } from '../../platform/network/tcp';
import { uuid } from '../../platform/system/crypto';
import { device } from '../../platform/system/device';
import { messageOutboxDAO } from '../../storage/messages/messageOutboxDAO';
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
