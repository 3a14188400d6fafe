import { getRandomBytes, randomUUID } from 'expo-crypto';

export const uuid = (): string => randomUUID();
export const randomBytes = (count: number): Uint8Array => getRandomBytes(count);
