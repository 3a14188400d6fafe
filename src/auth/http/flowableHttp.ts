/** The client of the SaaS back end: attendance, approvals and everything else of a company. */
import { useAuthStore } from '../authStore';
import { saasCredentials } from '../workspace/saasSession';
import { checkMembership } from '../workspace/workspace';
import { HttpError, type Request, type RequestOptions, restMethods } from './restClient';
import { saasRequest } from './saasRequest';

/** Resolves to the reply's data. Rejects with the server's message, also when there is no company. */
export const flowableHttp = restMethods<RequestOptions>(send);

async function send(request: Request, options: RequestOptions): Promise<unknown> {
  const attempt = (credentials: Record<string, string>) =>
    saasRequest({ ...request, ...options, headers: { ...credentials, ...options.headers } });
  try {
    return await attempt(await saasCredentials());
  } catch (error) {
    const { user } = useAuthStore.getState();
    if (!isTokenRefused(error) || !user) throw error;
    // The token may have been renewed while the request was on its way.
    return attempt(await saasCredentials()).catch(async again => {
      if (isTokenRefused(again)) await checkMembership();
      throw again;
    });
  }
}

const isTokenRefused = (error: unknown) => error instanceof HttpError && error.status === 401;
