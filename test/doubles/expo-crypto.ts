/** expo-crypto on Node's own. */
import { randomBytes, randomUUID } from 'node:crypto';

export { randomUUID };
export const getRandomBytes = (count: number): Uint8Array => new Uint8Array(randomBytes(count));
