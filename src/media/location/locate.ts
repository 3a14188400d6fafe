import { permissions, showPermissionRefused } from '../../core/device/permissions';
import { logWarn } from '../../core/log';
import { locationService } from '../../platform/privacy/location';
import type { Coordinates } from '../../platform/privacy/location.types';
import { PermissionRefusedError } from '../../platform/privacy/permissions.types';

const REFUSED = { title: '无法定位', ability: '位置' };
const RATIONALE = { title: '位置权限', message: '需要访问您的位置以发送位置消息' };

/** Where the phone is, after asking for the permission. Of a refusal the person has been told. */
export async function locate(): Promise<Coordinates | 'refused' | 'unknown'> {
  try {
    const answer = await permissions.request('ACCESS_FINE_LOCATION', RATIONALE);
    if (answer !== 'granted') throw new PermissionRefusedError();
    if (!(await locationService.switchOn())) return 'unknown';
    return await locationService.current({ timeout: 15_000, maxAge: 60_000 });
  } catch (error) {
    logWarn('[LocationPicker] GPS error:', error);
    if (!(error instanceof PermissionRefusedError)) return 'unknown';
    showPermissionRefused(REFUSED);
    return 'refused';
  }
}
