/** Reads what the server answers to a sign-in. Which members it has depends on the kind of sign-in. */

import { asFields, asNumber, asText } from '../core/read';
import { DAY } from '../core/time/durations';
import type { AuthSession } from './authStore';
import type { WorkspaceMode } from './workspace/currentWorkspace';

/** No duration has as many seconds, so a value from here on is a moment (of 2001 or later). */
const FIRST_MOMENT = 1_000_000_000_000;

export function normalizeSession(reply: unknown, now: number): AuthSession {
  const fields = asFields(reply);
  const accessToken = asText(fields.accessToken) ?? asText(fields.token);
  if (!accessToken) throw new Error('登录响应缺少有效会话');

  const { saasToken, saasTenantId, saasCompanyId, workspaceMode } = fields;
  const accessTokenExpiresAt = toMoment(
    asNumber(fields.accessTokenExpiresAt ?? fields.accessTokenExpiresIn ?? fields.expiresIn) ?? 0,
    now,
  );
  const weekLater = accessTokenExpiresAt > now ? accessTokenExpiresAt + 7 * DAY : 0;
  const refreshTokenExpiresAt = asNumber(fields.refreshTokenExpiresAt) ?? weekLater;
  return {
    accessToken,
    refreshToken: asText(fields.refreshToken) ?? '',
    accessTokenExpiresAt,
    refreshTokenExpiresAt: refreshTokenExpiresAt > now ? refreshTokenExpiresAt : now + 30 * DAY,
    saasToken: asText(saasToken),
    saasTenantId: asText(saasTenantId),
    saasCompanyId: asText(saasCompanyId),
    workspaceMode: isWorkspaceMode(workspaceMode) ? workspaceMode : undefined,
  };
}

const toMoment = (value: number, now: number) =>
  value >= FIRST_MOMENT ? value : now + value * 1000;

const isWorkspaceMode = (value: unknown): value is WorkspaceMode =>
  value === 'ENTERPRISE' || value === 'PERSONAL';

/** Whom a JSON Web Token is about; null when it doesn't say. */
export function getJwtSubject(token: string): string | null {
  try {
    const payload = (token.split('.')[1] ?? '').replace(/-/g, '+').replace(/_/g, '/');
    const padded = payload.padEnd(Math.ceil(payload.length / 4) * 4, '=');
    const { sub } = asFields(JSON.parse(atob(padded)));
    return typeof sub === 'string' && sub ? sub : null;
  } catch {
    return null;
  }
}
