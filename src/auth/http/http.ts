/**
 * The client of the main REST server. Each call resolves to the reply's value. It rejects with
 * `CloudApiError` when the server refuses and says why, `InvalidSessionError` when the user has to sign
 * in again, `HttpError` for any other error status and `NoReplyError` when no answer came.
 */

import { getCurrentConfig } from '../../core/config';
import { StorageUtils } from '../../core/device/keyValue';
import { RefusedError } from '../../core/errors';
import { logError, logWarn } from '../../core/log';
import { asFields, asText, isFields } from '../../core/read';
import { loggableUrl } from '../../core/webAddress';
import { rememberUser, useAuthStore } from '../authStore';
import { authSessionManager, InvalidSessionError } from '../sessionManager';
import { getCloudTenantId } from '../workspace/cloudTenant';
import { isFlowableUrl, saasCredentials } from '../workspace/saasSession';
import {
  absoluteUrl,
  exchange,
  HttpError,
  isTokenRefused,
  LONG_ID_JSON,
  loggableBody,
  type Request,
  type RequestOptions,
  restMethods,
} from './restClient';

interface Options extends RequestOptions {
  /** Without access token: for what works before sign-in. */
  skipAuth?: boolean;
  /** For requests outside of any tenant. */
  skipCloudTenant?: boolean;
}

/** The server's refusal: `code` says which, the message is for the user. */
export class CloudApiError extends RefusedError {
  override name = 'CloudApiError';

  constructor(
    readonly code: string,
    message = '请求失败',
    readonly status = 200,
  ) {
    super(message);
  }
}

export const http = restMethods<Options>(send);

async function send(request: Request, options: Options): Promise<unknown> {
  const url = absoluteUrl(getCurrentConfig().apiUrl, request.url);
  const attempt = (credentials: Record<string, string>) =>
    exchange(
      { ...request, ...options, url, headers: { ...credentials, ...options.headers } },
      LONG_ID_JSON,
    );
  const isSameUser = rememberUser();

  try {
    const credentials = await credentialsFor(url, options);
    const body = await attempt(credentials).catch(async error => {
      if (!isTokenRefused(error) || options.skipAuth || !isSameUser()) throw error;
      await authSessionManager.getValidAccessToken({ force: true });
      const renewed = await credentialsFor(url, options);
      // No request is repeated in the name of the next user, or for another company.
      if (!isSameUser() || renewed['X-Tenant-Id'] !== credentials['X-Tenant-Id']) throw error;
      return attempt(renewed);
    });
    return unwrap(body);
  } catch (error) {
    logFailure(url, error);
    if (!(error instanceof HttpError && error.tellsReason)) throw error;
    throw new CloudApiError(String(asFields(error.body).code), error.message, error.status);
  }
}

/** Tokens go to our own servers only. */
async function credentialsFor(
  url: string,
  { skipAuth, skipCloudTenant }: Options,
): Promise<Record<string, string>> {
  if (isFlowableUrl(url)) {
    // The one request there that takes the main token: it asks for the other.
    if (!url.includes('/vey/getToken')) return skipAuth ? {} : saasCredentialsByEveryName();
  } else if (!url.startsWith(`${getCurrentConfig().baseURL}/`)) {
    return {};
  }
  const accessToken = !skipAuth && (await authSessionManager.getValidAccessToken());
  const deviceId = await StorageUtils.getString('deviceId');
  const tenantId = !skipCloudTenant && getCloudTenantId();
  return {
    ...(accessToken && { Authorization: `Bearer ${accessToken}` }),
    ...(deviceId && { 'X-Device-Id': deviceId }),
    ...(tenantId && { 'X-Tenant-Id': tenantId }),
  };
}

/** Some of the SaaS back end's addresses read them under further names. */
async function saasCredentialsByEveryName(): Promise<Record<string, string>> {
  const credentials = await saasCredentials();
  const { saasToken, tenantId } = useAuthStore.getState().workspace;
  return { ...credentials, ...(saasToken && { saasToken }), ...(tenantId && { tenantId }) };
}

function unwrap(body: unknown): unknown {
  if (!isFields(body) || !('code' in body)) return body;
  if (body.code !== '000000') throw new CloudApiError(String(body.code), asText(body.message));
  return 'value' in body ? body.value : body;
}

/** Null for an empty reply: a server that leaves out what is null sends its envelope in place of it. */
export const oneOrNone = <Item>(reply: unknown, read: (value: unknown) => Item): Item | null =>
  isFields(reply) && reply.code !== '000000' ? read(reply) : null;

function logFailure(url: string, error: unknown): void {
  if (error instanceof CloudApiError) return; // an answer like any other: the caller deals with it
  if (error instanceof InvalidSessionError) {
    logWarn('[API] 登录凭证已失效');
  } else if (error instanceof HttpError) {
    logError('[API Error]', `${error.status} ${loggableUrl(url)} ${loggableBody(error.body)}`);
  } else {
    logWarn(`[API Error] ${loggableUrl(url)}`, error);
  }
}
