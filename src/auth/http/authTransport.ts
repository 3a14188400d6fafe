/** The two requests about the session itself. They carry no token: it may be what has expired. */
import { getCurrentConfig } from '../../core/config';
import { RefusedError } from '../../core/errors';
import { asFields, type Fields } from '../../core/read';
import type { AuthSession } from '../authStore';
import type { WorkspaceMode } from '../workspace/currentWorkspace';
import { exchange, HttpError, LONG_ID_JSON } from './restClient';

/** The workspace that a renewed session is for; nothing named leaves it as it is. */
export interface WorkspaceTarget {
  companyId?: string;
  tenantId?: string;
  workspaceMode?: WorkspaceMode;
}

export const authTransport = {
  /** The refresh token holds until the one in the answer has been used. */
  async refresh(refreshToken: string, target: WorkspaceTarget): Promise<AuthSession> {
    const { code, message, value } = await post('/auth/refresh', { refreshToken, ...target });
    if (code !== '000000') throw new RefusedError(String(message || '刷新登录凭证失败'));
    if (!isSession(value)) throw new Error('刷新响应缺少有效会话');
    return value;
  },

  async logout(refreshToken: string, registerId: string): Promise<void> {
    await post('/auth/logout', { refreshToken, registerId });
  },
};

/** The server's word that a session can't be renewed any more. Any other failure may pass. */
export const isSessionEnded = (error: unknown) =>
  error instanceof HttpError && error.status === 401 && asFields(error.body).code === '000100';

async function post(path: string, data: object): Promise<Fields> {
  const url = getCurrentConfig().apiUrl + path;
  return asFields(await exchange({ method: 'POST', url, data }, LONG_ID_JSON));
}

function isSession(value: unknown): value is AuthSession {
  const session = asFields(value);
  return (
    Boolean(session.accessToken && session.refreshToken) &&
    Number.isFinite(session.accessTokenExpiresAt) &&
    Number.isFinite(session.refreshTokenExpiresAt)
  );
}
