/** Where the sockets lead. An address holds what proves who the user is, so none is logged. */
import { ownUserId } from '../auth/ownUser';
import { authSessionManager } from '../auth/sessionManager';
import { APP_CONFIG, getCurrentConfig } from '../core/config';

export const relayAddress = async (callId: string) =>
  address(`${mainServer()}/voice/call`, callId, await freshToken());

export const roomAddress = (callId: string, proof: { userId: string; userSig: string }) =>
  address(`${mainServer()}/rtc/room`, callId, proof);

/** The voice server has a setting of its own, and the token goes to nobody but who issued it. */
export async function conversationAddress(personaUsername: string): Promise<string> {
  const { wsUrl } = APP_CONFIG.voice.fullDuplex;
  const isMainServer = wsUrl.startsWith(`${mainServer()}/`);
  return address(wsUrl, personaUsername, isMainServer ? await freshToken() : {});
}

const mainServer = () => getCurrentConfig().baseURL.replace(/^http/, 'ws');

/** For each attempt: a long call outlives its token. */
const freshToken = async () => ({ token: await authSessionManager.getValidAccessToken() });

function address(base: string, name: string, proof: Record<string, string>): string {
  const query = Object.entries({ userId: ownUserId(), ...proof })
    .map(([key, value]) => `${key}=${encodeURIComponent(value)}`)
    .join('&');
  return `${base}/${encodeURIComponent(name)}?${query}`;
}
