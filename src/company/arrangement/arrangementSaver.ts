import { coalesced } from '../../core/async/coalesced';
import { explain } from '../../core/errors';
import { logWarn } from '../../core/log';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import type { WorkbenchConfig } from '../../im/organizations/records';
import { showAlert } from '../../platform/dialogs/alert';

/**
 * Stores whole arrangements, one at a time: two on their way could arrive in either order. Of those
 * that come meanwhile only the last goes out. Never rejects; the user is told of a failure.
 */
export function arrangementSaver(organizationId: string) {
  let latest: WorkbenchConfig;
  const send = coalesced(async () => {
    try {
      await enterpriseApi.saveWorkbenchConfig({ organizationId, ...latest });
    } catch (error) {
      logWarn('[WorkbenchDisplay] 保存失败', error);
      showAlert('保存失败', explain(error, '请重试'));
    }
  });
  return (config: WorkbenchConfig): Promise<void> => {
    latest = config;
    return send();
  };
}
