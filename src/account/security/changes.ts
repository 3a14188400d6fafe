/** Changes of the account: first on the server, then in what this device keeps. */
import { authApi } from '../../auth/authApi';
import { useAuthStore } from '../../auth/authStore';
import { updateOwnProfile } from '../../auth/profile';
import { authSessionManager } from '../../auth/sessionManager';
import { userApi } from '../../auth/userApi';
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
export const changePassword = (code: string, password: string, login: Login) =>
  authSessionManager.replaceSession(() => resetAndSignIn(code, password, login));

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
