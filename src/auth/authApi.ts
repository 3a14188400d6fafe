/** Signing in, registering and what leads there. Nearly all of it works without a session. */
import type { Fields } from '../core/read';
import { getDeviceId } from './http/deviceInfo';
import { http } from './http/http';

/** Tokens and their expiries, in one of several forms: `completeAuthentication` reads them. */
export type SignInReply = Fields;

/** What an SMS code is for. */
export type SmsScene = 'DEFAULT' | 'REGISTER' | 'FORGET_PASSWORD' | 'UPDATE_PHONE';

interface SignInRequest {
  phone: string;
  /** Push messages go to this registration. */
  registerId: string;
  channelId: number;
}

export interface RegisterRequest extends SignInRequest {
  smsCode: string;
  password?: string;
  name?: string;
  nickname?: string;
  macAddress?: string;
  deviceId?: string;
  device?: string;
}

const OPEN = { skipAuth: true };

export const authApi = {
  login: (body: SignInRequest & { password: string }) =>
    http.post<SignInReply>('/auth/login', body, OPEN),
  loginBySms: (body: SignInRequest & { code: string }) =>
    http.post<SignInReply>('/auth/loginBySms', body, OPEN),
  register: (body: RegisterRequest) => http.post<SignInReply>('/auth/register', body, OPEN),
  appRegister: (body: RegisterRequest) => http.post<SignInReply>('/auth/register', body, OPEN),

  /** "REGISTER" and "REGISTER_APP" mean that the number has an account. */
  getPhoneStatus: (params: { phone: string; channelId: number }) =>
    http.get<string>('/auth/getPhoneStatus', { params, ...OPEN }),

  /** `image` is a JPEG in Base64. */
  captcha: () => http.get<{ captchaId: string; image: string }>('/auth/captcha/v2', OPEN),

  async sendSmsCode({
    captchaId,
    ...request
  }: {
    phone: string;
    captchaId: string;
    captchaCode: string;
    type: SmsScene;
  }): Promise<void> {
    const body = { ...request, captchaKey: captchaId, deviceId: await knownDeviceId() };
    await http.post('/auth/sendSmsCode', body, OPEN);
  },

  async sendVerificationSmsCode(phone: string, type: SmsScene = 'DEFAULT'): Promise<void> {
    const body = { phone, type, deviceId: await knownDeviceId() };
    await http.post('/auth/sendVerificationSmsCode', body, OPEN);
  },

  updatePasswordByPhone: (body: {
    username: string;
    phone: string;
    code: string;
    newPassword: string;
  }) => http.post('/auth/updatePasswordByPhone', body, OPEN),

  /** Signs a desktop in that shows this token as a QR code. */
  confirmQrLogin: (qrToken: string) => http.post('/auth/qrLogin/confirm', { qrToken }),

  // Other ways to prove who one is. The server decides on their fields and replies.
  loginByOpenid: (params: Fields) => http.get('/auth/loginByOpenid', { params, ...OPEN }),
  wxRegister: (body: Fields) => http.post('/auth/wxRegister', body, OPEN),
  loginByPassword: (body: Fields) => http.post('/auth/loginByPassword', body),
  isPayLogin: () => http.get('/auth/isPayLogin'),
  loginByPayPassword: (params: Fields) => http.get('/auth/loginByPayPassword', { params }),
  updatePayPassword: (params: Fields) => http.get('/auth/updatePayPassword', { params }),
};

/** An unknown id is left out of the request. */
const knownDeviceId = async () => (await getDeviceId()) || undefined;
