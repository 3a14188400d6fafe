import type { ContentfulStatusCode } from 'hono/utils/http-status';

/** Answered to the caller as a refusal; the message is shown to the user. */
export class Refusal extends Error {
  override name = 'Refusal';
  constructor(
    readonly code: string,
    message: string,
    /** Most refusals come with 200: the code tells. */
    readonly status: ContentfulStatusCode = 200,
  ) {
    super(message);
  }
}
