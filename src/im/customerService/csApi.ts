/** Customer service: the session around the user's chat with the service's own account. */

import { http } from '../../auth/http/http';
import { path } from '../../core/path';
import { asFields, asNumber, asTexts } from '../../core/read';

export const CS_STATUS = {
  /** The bot answers. */
  BOT: 'BOT',
  /** The user asked for a person. */
  WAITING: 'WAITING',
  /** A person has joined. */
  AGENT: 'AGENT',
  CLOSED: 'CLOSED',
} as const;
export type CsStatus = keyof typeof CS_STATUS;

export interface CsSession {
  sessionId: number;
  status: CsStatus | null;
  botUsername: string;
  botName: string;
  botAvatar: string;
  agentUsername: string;
  agentName: string;
  agentAvatar: string;
  /** What the user gave for this session. */
  rating?: number;
}

export const csApi = {
  /** Null when no session could be opened. */
  entry: async () => readCsSession(await http.post('/cs/entry')),
  currentSession: async () => readCsSession(await http.get('/cs/session/current')),
  session: async (sessionId: number) =>
    readCsSession(await http.get(path`/cs/session/${sessionId}`)),
  /** Asks for a person. */
  handoff: async () => readCsSession(await http.post('/cs/handoff')),
  async close(sessionId: number): Promise<void> {
    await http.post('/cs/close', { sessionId });
  },
  async rate(sessionId: number, rating: number): Promise<void> {
    await http.post('/cs/rate', { sessionId, rating });
  },
};

/** Null when the value is no session. */
export function readCsSession(value: unknown): CsSession | null {
  const { sessionId, status, rating } = asFields(value);
  const id = asNumber(sessionId);
  if (id === undefined) return null;
  return {
    ...asTexts(
      value,
      'botUsername',
      'botName',
      'botAvatar',
      'agentUsername',
      'agentName',
      'agentAvatar',
    ),
    sessionId: id,
    status: isCsStatus(status) ? status : null,
    rating: asNumber(rating),
  };
}

/** What the chat says of the session; '' without one. */
export function csStatusLabel(status: CsStatus | null, agentName: string): string {
  switch (status) {
    case CS_STATUS.BOT:
      return '澄语客服为您服务中';
    case CS_STATUS.WAITING:
      return '已留言，等待客服接待';
    case CS_STATUS.AGENT:
      return agentName ? `客服 ${agentName} 已接入` : '人工客服已接入';
    case CS_STATUS.CLOSED:
      return '会话已结束';
    case null:
      return '';
  }
}

export const canRequestHandoff = (status: CsStatus | null) => status === CS_STATUS.BOT;
export const isCsClosed = (status: CsStatus | null) => status === CS_STATUS.CLOSED;

const isCsStatus = (value: unknown): value is CsStatus =>
  typeof value === 'string' && Object.hasOwn(CS_STATUS, value);
