/** One request to the SaaS back end, with whatever credentials the caller gives it. */

import { getCurrentConfig } from '../../core/config';
import { RefusedError } from '../../core/errors';
import { logWarn } from '../../core/log';
import { isFields } from '../../core/read';
import {
  absoluteUrl,
  exchange,
  HttpError,
  loggableBody,
  type Request,
  type RequestOptions,
} from './restClient';

/** Resolves to the reply's data; rejects with the server's message where it gave one. */
export async function saasRequest(request: Request & RequestOptions): Promise<unknown> {
  const url = absoluteUrl(getCurrentConfig().flowableUrl, request.url);
  try {
    return unwrap(await exchange({ ...request, url }, JSON));
  } catch (error) {
    if (error instanceof HttpError) {
      const { status, body } = error;
      logWarn(
        '[flowable] error',
        `${status} ${request.method} ${request.url} ${loggableBody(body)}`,
      );
      if (error.tellsReason) throw new RefusedError(error.message);
    } else {
      logWarn(`[flowable] error ${request.method} ${request.url}`, error);
    }
    throw error;
  }
}

/** The code is a number here. */
function unwrap(body: unknown): unknown {
  if (!isFields(body) || !('code' in body)) return body;
  const { code, msg, data } = body;
  if (code !== 200 && code !== 0)
    throw new RefusedError(String(msg || `Flowable error: code=${code}`));
  return data;
}
