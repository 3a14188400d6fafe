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

export interface Permissions {
  request(permission: PermissionName, rationale?: unknown): Promise<PermissionResult>;
  requestMultiple(permissions: PermissionName[]): Promise<Record<string, PermissionResult>>;
}
