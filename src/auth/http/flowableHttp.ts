/** The client of the SaaS back end: attendance, approvals and everything else of a company. */
import { singleFlight } from '../../core/async/singleFlight';
import { rememberSession } from '../authStore';
import { saasCredentials } from '../workspace/saasSession';
import { checkMembership, fetchSaaSToken, saasHeaders } from '../workspace/workspace';
import { isTokenRefused, type Request, type RequestOptions, restMethods } from './restClient';
import { saasRequest } from './saasRequest';

interface Options extends RequestOptions {
  /** Without the company's token, which then need not exist. */
  skipAuth?: boolean;
  /** Without naming the company. */
  skipTenant?: boolean;
}

/** Resolves to the reply's data. Rejects with the server's message, also when there is no company. */
export const flowableHttp = restMethods<Options>(send);

async function send(request: Request, options: Options): Promise<unknown> {
  const attempt = (credentials: Record<string, string>) =>
    saasRequest({ ...request, ...options, headers: { ...credentials, ...options.headers } });
  if (options.skipAuth) return attempt(saasHeaders(options));

  const credentials = await saasCredentials(options);
  const isSameSession = rememberSession();
  try {
    return await attempt(credentials);
  } catch (error) {
    // No request is repeated in the name of the next user, or for another company.
    if (!isTokenRefused(error) || !isSameSession()) throw error;
    // The token may have been renewed while the request was on its way.
    const isHeld = () => saasHeaders(options).Authorization === credentials.Authorization;
    // A renewed session can bring a new one, and tells whoever doesn't work there any more.
    if (isHeld()) await checkMembership();
    if (isHeld()) await fetchNewToken();
    if (!isSameSession()) throw error;
    return attempt(await saasCredentials(options));
  }
}

/** Once for all that a screen asks for. */
const fetchNewToken = singleFlight(() => fetchSaaSToken({ force: true }));
