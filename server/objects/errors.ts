const ERRORS = {
  AccessDenied: [403, 'You have no right to access this object.'],
  InvalidAccessKeyId: [403, 'The access key id you provided does not exist in our records.'],
  SecurityTokenExpired: [403, 'The security token you provided has expired.'],
  RequestTimeTooSkewed: [
    403,
    'The difference between the request time and the current time is too large.',
  ],
  SignatureDoesNotMatch: [403, 'The signature you provided does not match the calculated one.'],
  InvalidObjectName: [400, 'The specified object name is not valid.'],
  EntityTooLarge: [400, 'Your proposed upload exceeds the maximum allowed size.'],
  BadRequest: [400, 'This object can not be processed as you asked.'],
  NoSuchKey: [404, 'The specified key does not exist.'],
  FileAlreadyExists: [409, 'The object you specified already exists and can not be overwritten.'],
  MissingContentLength: [411, 'You must provide the Content-Length header.'],
  InvalidRange: [416, 'The requested range can not be satisfied.'],
} as const;

type ErrorCode = keyof typeof ERRORS;

/** A refusal as an object storage words it. */
export function storageError(code: ErrorCode): Response {
  const [status, message] = ERRORS[code];
  return new Response(
    `<?xml version="1.0" encoding="UTF-8"?>\n<Error><Code>${code}</Code><Message>${message}</Message></Error>`,
    { status, headers: { 'Content-Type': 'application/xml' } },
  );
}
