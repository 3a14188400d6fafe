import { showAlert } from '../../platform/dialogs/alert';
import { type AuthSession, useAuthStore } from '../authStore';

/**
 * Takes a renewal that asked for no other workspace. When it leads out of the company all the same,
 * the user has left it or was removed, and is told why its documents and customers are gone.
 */
export function takeRenewal(session: AuthSession): void {
  const { workspace, companies, replaceSession } = useAuthStore.getState();
  const { companyId } = workspace;
  replaceSession(session);
  if (!companyId || session.workspaceMode !== 'PERSONAL') return;
  const left = companies.find(({ id }) => String(id) === companyId);
  useAuthStore.setState({ companies: companies.filter(company => company !== left) });
  showAlert('提示', `你已不是${left ? `「${left.name}」` : '该企业'}的成员，已切换到个人空间`);
}
