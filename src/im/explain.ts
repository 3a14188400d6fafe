import { CloudApiError } from '../auth/http/http';
import { MessageRejectedError } from './connection/errors';

/** The server's own words when it refused; whatever else failed is the connection's fault. */
export const explain = (error: unknown, otherwise: string) =>
  error instanceof MessageRejectedError || error instanceof CloudApiError
    ? error.message
    : otherwise;
