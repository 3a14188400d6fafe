/** Introduces the two phones of a video call to each other. Their pictures never pass here. */
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { Context } from '../context';
import type { Feature } from '../feature';
import { hearFrames, lastPartOf, sendAway, sendControl } from '../frames';
import { success } from '../replies';
import type { Calls } from './calls';

/** From before the ringing until the room is entered. */
const SIGNATURE_LIFETIME = 10 * 60_000;
const PASSED_ON = new Set<unknown>(['description', 'candidate', 'camera']);

export function videoRooms({ now }: Context, calls: Calls): Pick<Feature, 'api' | 'sockets'> {
  const secret = randomBytes(32);
  const rooms = new Map<string, Map<string, WebSocket>>();

  const sign = (userId: string, expiresAt: number) =>
    `${expiresAt}.${createHmac('sha256', secret).update(`${userId} ${expiresAt}`).digest('hex')}`;

  function isSigned(userId: string, userSig: string): boolean {
    const expiresAt = Number.parseInt(userSig, 10);
    const [given, right] = [Buffer.from(userSig), Buffer.from(sign(userId, expiresAt))];
    return expiresAt > now() && given.length === right.length && timingSafeEqual(given, right);
  }

  function enter(socket: WebSocket, callId: string, userId: string): void {
    const other = () => [...(rooms.get(callId) ?? [])].find(([id]) => id !== userId)?.[1];

    /** Who calls has a socket while it still rings, and meets the other only when both have a camera. */
    function introduce(): void {
      const room = rooms.get(callId) ?? new Map<string, WebSocket>();
      if (room.get(userId) === socket) return;
      rooms.set(callId, room.set(userId, socket));
      const first = other();
      if (!first) return;
      sendControl(first, { type: 'peer', offer: false });
      sendControl(socket, { type: 'peer', offer: true });
    }

    hearFrames(socket, {
      onControl(signal) {
        if (signal.type === 'ready') return introduce();
        const peer = other();
        if (peer && PASSED_ON.has(signal.type)) sendControl(peer, signal);
      },
    });
    socket.on('close', () => {
      const room = rooms.get(callId);
      if (room?.get(userId) === socket) room.delete(userId);
      if (room?.size === 0) rooms.delete(callId);
    });
    sendControl(socket, { type: 'entered' });
  }

  return {
    api(api) {
      api.get('/rtc/config', request => {
        const userId = request.var.account.id;
        const userSig = sign(userId, now() + SIGNATURE_LIFETIME);
        return success({ enabled: true, sdkAppId: 1, userId, userSig });
      });
    },
    sockets: {
      '/rtc/room/'(socket, query, path) {
        const [callId, userId] = [lastPartOf(path), query.get('userId') ?? ''];
        if (!isSigned(userId, query.get('userSig') ?? '')) sendAway(socket, '凭证无效');
        else if (calls.admit(socket, callId, userId, 'video')) enter(socket, callId, userId);
      },
    },
  };
}
