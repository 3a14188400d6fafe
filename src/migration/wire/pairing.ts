/** The QR code by which the target finds the source and is let in. */
import { asFields, asNumber, asText } from '../../core/read';
import { randomBytes } from '../../platform/system/crypto';
import { ErrorCodes, MIGRATION_PROTOCOL_VERSION, type MigrationError } from './packets';

export interface MigrationQrPayload {
  ip: string;
  port: number;
  token: string;
  deviceName: string;
  protocolVersion: number;
  sourceAccountId: string;
}

export const buildQRPayload = (
  ip: string,
  port: number,
  token: string,
  deviceName: string,
  sourceAccountId: string,
): MigrationQrPayload => ({
  ip,
  port,
  token,
  deviceName,
  protocolVersion: MIGRATION_PROTOCOL_VERSION,
  sourceAccountId,
});

export const encodeQRPayload = (payload: MigrationQrPayload) => JSON.stringify(payload);

const INVALID_QR = { code: 'INVALID_QR', message: 'Invalid QR code data' };

/** Where to go and what to say there, or why this account can't. */
export function readQRPayload(
  text: string,
  accountId: string,
): Pick<MigrationQrPayload, 'ip' | 'port' | 'token'> | MigrationError {
  let parsed: unknown;
  try {
    parsed = JSON.parse(text);
  } catch {
    return INVALID_QR;
  }
  const fields = asFields(parsed);
  if (fields.protocolVersion !== MIGRATION_PROTOCOL_VERSION) {
    return {
      code: ErrorCodes.PROTOCOL_UNSUPPORTED,
      message: 'Migration protocol upgrade required',
    };
  }
  if (fields.sourceAccountId !== accountId) {
    return {
      code: ErrorCodes.ACCOUNT_MISMATCH,
      message: 'Source and target accounts do not match',
    };
  }
  const [ip, token, port = 0] = [asText(fields.ip), asText(fields.token), asNumber(fields.port)];
  const isPort = Number.isInteger(port) && port > 0 && port <= 65535;
  return ip && token && isPort ? { ip, port, token } : INVALID_QR;
}

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789';
const TOKEN_LENGTH = 6;
/** Bytes from here on would make the first characters likelier than the others. */
const FAIR_BELOW = 256 - (256 % ALPHABET.length);

export function generateToken(): string {
  let token = '';
  while (token.length < TOKEN_LENGTH) {
    for (const byte of randomBytes(TOKEN_LENGTH - token.length)) {
      if (byte < FAIR_BELOW) token += ALPHABET[byte % ALPHABET.length];
    }
  }
  return token;
}

export const randomPort = () => 49152 + Math.floor(Math.random() * 16384);
