import { CloudApiError } from '../session/http';
import { MessageRejectedError } from './errors';

/** The server's own words when it refused; whatever else failed is the connection's fault. */
export const explain = (error: unknown, otherwise: string) =>
  error instanceof MessageRejectedError || error instanceof CloudApiError
    ? error.message
    : otherwise;
