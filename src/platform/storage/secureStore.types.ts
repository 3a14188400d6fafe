/** Credentials that only this device can read, after its first unlock. */
export interface SecureStore {
  get(service: string): Promise<{ account: string; secret: string } | null>;
  set(service: string, account: string, secret: string): Promise<void>;
  delete(service: string): Promise<void>;
}
