import { openUrl } from '../../platform/sharing/openUrl';
import { showToast } from '../../ui';

/** In the phone's own browser. */
export const openOutside = (address: string) =>
  openUrl(address).catch(() => showToast('无法打开链接'));
