import { type Routes, texts } from '../core/navigation/routes';
import { LoginScreen } from './LoginScreen';

interface Params {
  Login: undefined;
  Register: undefined;
  ForgetPassword: undefined;
  Verification: { phone: string; status?: string };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const signinRoutes: Routes<keyof Params> = {
  Login: { load: async () => LoginScreen },
  Register: {
    title: '注册',
    load: async () => (await import('./RegisterScreen')).RegisterScreen,
  },
  ForgetPassword: {
    title: '设置密码',
    load: async () => (await import('./ForgetPasswordScreen')).ForgetPasswordScreen,
  },
  Verification: {
    title: '验证码',
    isMainRoad: true,
    read: texts(['phone'], ['status']),
    load: async () => (await import('./VerificationScreen')).VerificationScreen,
  },
};
