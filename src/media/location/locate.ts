import { requirePermission, showPermissionRefused } from '../../core/device/permissions';
import { logWarn } from '../../core/log';
import { locationService } from '../../platform/privacy/location';
import type { Coordinates } from '../../platform/privacy/location.types';
import { PermissionRefusedError } from '../../platform/privacy/permissions.types';

const REFUSED = { title: '无法定位', ability: '位置' };

/** Where the phone is, after asking for the permission. Of a refusal the person has been told. */
export async function locate(): Promise<Coordinates | 'refused' | 'unknown'> {
  try {
    if (!(await requirePermission(['ACCESS_FINE_LOCATION'], REFUSED))) return 'refused';
    return await locationService.current({ timeout: 15_000, maxAge: 60_000 });
  } catch (error) {
    logWarn('[Location] GPS error:', error);
    if (!(error instanceof PermissionRefusedError)) return 'unknown';
    showPermissionRefused(REFUSED);
    return 'refused';
  }
}
