/** What a press on a tile does, and what it checks first. */
import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { ensureSaasToken, withFreshToken } from '../../auth/workspace/saasSession';
import { getCurrentConfig } from '../../core/config';
import { logWarn } from '../../core/log';
import { navigateToWebView, openRoute, rememberRoute } from '../../core/navigation/navigation';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import { showAlert } from '../../platform/dialogs/alert';
import { withNotice } from '../../ui';
import type { Tile } from './tiles';

export const openTile = (tile: Tile): Promise<void> => withNotice(open(tile));

async function open(tile: Tile): Promise<void> {
  const isStillHere = rememberRoute();
  if (tile.needsCompany && !(await ensureSaasToken())) return;
  const isOfCustomers = 'route' in tile && tile.route === 'CustomerManagement';
  const refusal = isOfCustomers && (await refusalOfCustomers());
  if (!isStillHere()) return;
  if (refusal) showAlert('提示', refusal);
  else if ('route' in tile) openRoute(tile.route);
  else await openApprovalPage(tile.approvalPage, tile.title);
}

/** The version keeps every cache from answering with yesterday's page. */
export function buildFreshH5Url(base: string, path: string): string {
  const url = base + path;
  return `${url}${url.includes('?') ? '&' : '?'}__veyapp_h5_version=${Date.now()}`;
}

const openApprovalPage = (path: string, title: string) =>
  withFreshToken(
    (saasToken, tenantId) => {
      const url = buildFreshH5Url(getCurrentConfig().approvalUrl, path);
      navigateToWebView(url, title, saasToken, tenantId);
    },
    () => showAlert('提示', '获取审批服务凭证失败，请稍后重试'),
  );

/** Why the user can't see the company's customers; undefined when nothing speaks against it. */
async function refusalOfCustomers(): Promise<string | undefined> {
  const { tenantId } = useAuthStore.getState().workspace;
  if (!tenantId) return '暂无关联企业，无法查看客户管理';
  try {
    const members = await enterpriseApi.getMembers(tenantId);
    const own = members.find(({ userId }) => userId === ownUserId());
    return own?.resigned ? '您已离职，无法查看客户管理' : undefined;
  } catch (error) {
    logWarn('[Workbench] check customer-management access failed', error);
    return '成员状态查询失败，暂无法进入客户管理';
  }
}
