/** A server has answered and said no. The message is its sentence for the user. */
export class RefusedError extends Error {
  override name = 'RefusedError';
}

/** After a 401 the clients have already asked again, with a new token. */
const REFUSALS = [401, 403, 404, 410];

/** A server has said no, be it only by the reply's status: asking again changes nothing. */
export const isRefusal = (error: unknown) =>
  error instanceof RefusedError ||
  (error instanceof Error && 'status' in error && REFUSALS.includes(Number(error.status)));

/** The server's own words when it refused; whatever else failed, the screen words it. */
export const explain = (error: unknown, otherwise: string) =>
  (error instanceof RefusedError && error.message) || otherwise;

/** For where every failure has words of its own, the network's and the device's too. */
export const messageOf = (error: unknown, otherwise: string) =>
  (error instanceof Error && !isForLog(error) && error.message) || otherwise;

/** An error can say that its message is not meant for the user. */
const isForLog = (error: Error) => 'isForLog' in error && error.isForLog === true;
