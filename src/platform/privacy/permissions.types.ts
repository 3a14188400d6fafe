export type PermissionResult = 'granted' | 'denied' | 'never_ask_again';
export type PermissionName =
  | 'CAMERA'
  | 'RECORD_AUDIO'
  | 'READ_CONTACTS'
  | 'ACCESS_FINE_LOCATION'
  | 'READ_MEDIA_IMAGES'
  | 'READ_MEDIA_VIDEO'
  | 'READ_EXTERNAL_STORAGE'
  | 'WRITE_EXTERNAL_STORAGE'
  | 'POST_NOTIFICATIONS';

/** Android shows it, before its own question, to somebody who has refused before. */
export interface Rationale {
  title: string;
  message: string;
}

export interface Permissions {
  /** Whether it is granted already. Asks nobody. */
  check(permission: PermissionName): Promise<boolean>;
  /** Leads to where a refusal can be taken back. A page can't lead to the browser's settings. */
  openSettings?(): Promise<void>;
  request(permission: PermissionName, rationale?: Rationale): Promise<PermissionResult>;
  requestMultiple(permissions: PermissionName[]): Promise<Record<string, PermissionResult>>;
}

/** From an ability whose system asked by itself, at its first use, and was refused. */
export class PermissionRefusedError extends Error {
  override name = 'PermissionRefusedError';
}
