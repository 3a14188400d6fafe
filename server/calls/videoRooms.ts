/** Introduces the two phones of a video call to each other. Their pictures never pass here. */
import { randomBytes } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { Context, Session } from '../context';
import type { Feature } from '../feature';
import { hearFrames, lastPartOf, sendAway, sendControl } from '../frames';
import { success } from '../replies';
import type { Calls } from './calls';

const PASSED_ON = new Set<unknown>(['description', 'candidate', 'camera']);

export function videoRooms({ accounts }: Context, calls: Calls): Pick<Feature, 'api' | 'sockets'> {
  /** By session, and no longer than that: whoever is signed out has left. */
  const signatures = new Map<number, string>();
  accounts.onSessionEnd(({ id }) => signatures.delete(id));
  const rooms = new Map<string, Map<string, WebSocket>>();

  function signatureOf({ id, accountId }: Session): string {
    const known = signatures.get(id) ?? `${id}.${accountId}.${randomBytes(24).toString('hex')}`;
    signatures.set(id, known);
    return known;
  }

  /** Which session of this user has signed. */
  function signer(userId: string, userSig: string): number | undefined {
    const [id, accountId] = userSig.split('.');
    const isRight = accountId === userId && signatures.get(Number(id)) === userSig;
    return isRight ? Number(id) : undefined;
  }

  function enter(socket: WebSocket, callId: string, userId: string): void {
    const other = () => [...(rooms.get(callId) ?? [])].find(([id]) => id !== userId)?.[1];

    /** The caller has a socket while it still rings, and meets the other only when both have a camera. */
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
        const { account, session } = request.var;
        const userSig = signatureOf(session);
        return success({ enabled: true, sdkAppId: 1, userId: account.id, userSig });
      });
    },
    sockets: {
      '/rtc/room/'(socket, query, path) {
        const [callId, userId] = [lastPartOf(path), query.get('userId') ?? ''];
        const sessionId = signer(userId, query.get('userSig') ?? '');
        const refuse = () => sendAway(socket, '凭证无效');
        if (sessionId === undefined) return refuse();
        socket.on(
          'close',
          accounts.onSessionEnd(({ id }) => id === sessionId && refuse()),
        );
        if (calls.admit(socket, callId, userId, 'video')) enter(socket, callId, userId);
      },
    },
  };
}
