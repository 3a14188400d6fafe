/** Changes of the account: first on the server, then in what this device keeps. */
import { authApi } from '../../auth/authApi';
import { rememberUser, useAuthStore } from '../../auth/authStore';
import { updateOwnProfile } from '../../auth/profile';
import { authSessionManager } from '../../auth/sessionManager';
import { userApi } from '../../auth/userApi';
import { type CurrentWorkspace, isSameWorkspace } from '../../auth/workspace/currentWorkspace';
import { fetchSaaSToken, switchToPersonal } from '../../auth/workspace/workspace';
import { logWarn } from '../../core/log';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import { showAlert } from '../../platform/dialogs/alert';

export async function changePhone(phone: string, code: string): Promise<void> {
  await userApi.updateUserPhone(phone, code);
  await updateOwnProfile({ phone });
}

export async function setAccount(account: string): Promise<void> {
  await userApi.setAccount(account);
  await updateOwnProfile({ account });
}

type Login = (credentials: { phone: string; password: string }) => Promise<unknown>;

/** Rejects only while the old password still holds. Tells the person when the new one does. */
export async function changePassword(code: string, password: string, login: Login): Promise<void> {
  const { workspace } = useAuthStore.getState();
  const isSameUser = rememberUser();
  await authSessionManager.replaceSession(() => resetAndSignIn(code, password, login));
  // The person has been told, and their form closes without waiting for this.
  if (isSameUser()) void returnTo(workspace);
}

/** The server opens each new session at the person's first company, wherever they work. */
async function returnTo(place: CurrentWorkspace): Promise<void> {
  if (isSameWorkspace(useAuthStore.getState().workspace, place)) return;
  try {
    if (place.mode === 'PERSONAL') await switchToPersonal();
    else if (place.companyId) await fetchSaaSToken({ companyId: place.companyId });
  } catch (error) {
    logWarn('[account] No way back to the former workspace:', error);
  }
}

async function resetAndSignIn(code: string, password: string, login: Login): Promise<void> {
  const { user } = useAuthStore.getState();
  const phone = user?.phone ?? '';
  const username = user?.username || phone;
  const connection = getGlobalTCPManager();
  // The change ends every session. A connection that noticed would sign this phone out.
  connection.disconnect();
  try {
    await authApi.updatePasswordByPhone({ username, phone, code, newPassword: password });
  } catch (error) {
    connection.forceReconnect();
    throw error;
  }
  try {
    await login({ phone, password });
    connection.forceReconnect();
    showAlert('提示', '密码修改成功，已自动登录');
  } catch (error) {
    logWarn('[account] No sign-in with the new password:', error);
    // First: signing out also waits for the server.
    showAlert('提示', '密码已修改，请重新登录');
    await signOut();
  }
}

/** Rejects only when the account is still there. */
export async function closeAccount(): Promise<void> {
  await userApi.closeUser();
  await signOut();
}

/** This phone is signed out whatever the server answers. */
export async function signOut(): Promise<void> {
  getGlobalTCPManager().disconnect();
  await authSessionManager
    .logout()
    .catch(error => logWarn('[account] Server sign-out failed:', error));
}
