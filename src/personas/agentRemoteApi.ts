/** The user's desktop computers that are online, and the tickets that open the agent on one. */
import { CloudApiError, http } from '../auth/http/http';
import { HttpError } from '../auth/http/restClient';
import { asFields, asList, asNumber, asTexts } from '../core/read';

export interface AgentDevice {
  deviceId: string;
  name: string;
  platform: string;
  /** False while the desktop client is online but its agent is not started. */
  kestoReady: boolean;
}

export interface AgentTicket {
  /** Works once and opens a session: a credential, never for a log. */
  url: string;
  /** The session's lifetime in seconds, from the ticket's arrival. */
  sessionExpiresAt: number;
}

export const agentRemoteApi = {
  listDevices: async (): Promise<AgentDevice[]> =>
    asList(await http.get('/agent/remote/devices'))
      .map(readDevice)
      .filter(({ deviceId }) => deviceId !== ''),

  async requestTicket(deviceId: string): Promise<AgentTicket> {
    const reply = asFields(await http.post('/agent/remote/ticket', { deviceId }));
    return { ...asTexts(reply, 'url'), sessionExpiresAt: asNumber(reply.sessionExpiresAt) ?? 0 };
  },
};

/** The server has no such service at all. */
export const isAgentRemoteUnavailable = (error: unknown) =>
  (error instanceof HttpError || error instanceof CloudApiError) &&
  [404, 405, 501].includes(error.status);

const readDevice = (value: unknown): AgentDevice => ({
  ...asTexts(value, 'deviceId', 'name', 'platform'),
  kestoReady: asFields(value).kestoReady === true,
});
