import { coalesced } from '../../core/async/coalesced';
import { explain } from '../../core/errors';
import { logWarn } from '../../core/log';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import type { WorkbenchConfig } from '../../im/organizations/records';
import { showAlert } from '../../platform/dialogs/alert';

/**
 * Stores changes upon what is there by then, one at a time: two on their way could arrive in either
 * order. Those that come meanwhile go out together, and with them what has failed or was not to be
 * stored `now`. Never rejects; the user is told of a failure.
 */
export function arrangementSaver(organizationId: string) {
  let waiting: Partial<WorkbenchConfig> = {};
  const send = coalesced(async () => {
    const changes = waiting;
    waiting = {};
    try {
      const stored = await enterpriseApi.getWorkbenchConfig(organizationId);
      await enterpriseApi.saveWorkbenchConfig({ organizationId, ...stored, ...changes });
    } catch (error) {
      waiting = { ...changes, ...waiting };
      logWarn('[WorkbenchDisplay] 保存失败', error);
      showAlert('保存失败', explain(error, '请重试'));
    }
  });
  return async (change: Partial<WorkbenchConfig>, { now = true } = {}): Promise<void> => {
    waiting = { ...waiting, ...change };
    if (now && Object.keys(waiting).length > 0) await send();
  };
}
