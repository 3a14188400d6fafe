/** The signed-in user's account on the main server. */
import { asTexts, type Fields } from '../core/read';
import type { UserProfile } from './authStore';
import { http } from './http/http';

/** Here the id may be a number. */
type UserDetail = Omit<UserProfile, 'id'> & { id: string | number };

/** A complaint about a person, a group or what they published. */
export interface AbuseReport {
  type: string | number;
  reasonType: string | number;
  customReason?: string;
  relateId: string | number;
  source?: string | number;
  /** Addresses of uploaded pictures. */
  evidenceImages?: string[];
}

export const userApi = {
  getUserDetail: () => http.get<UserDetail>('/user/getUserDetail'),
  getUserInfo: () => http.get('/user/getUserInfo'),
  getMineStatistics: () => http.get('/user/getMineStatistics'),

  /** Takes the address of an uploaded picture. */
  updateAvatar: (avatar: string) => http.get('/user/updateAvatar', { params: { avatar } }),
  updateUserNickname: (nickname: string) =>
    http.get('/user/updateUserNickname', { params: { nickname } }),
  /** `code` is the SMS code that the new number received. */
  updateUserPhone: (phone: string, code: string) =>
    http.get('/user/updateUserPhone', { params: { phone, code } }),
  setAccount: (account: string) =>
    http.post('/user/setAccount', undefined, { params: { account } }),
  updateUserIdCardAndRealName: (body: Fields) =>
    http.post('/user/updateUserIdCardAndRealName', body),
  closeUser: () => http.get('/user/closeUser'),

  updateMeetProfile: (body: { gender: string; birthday: string }) =>
    http.post('/user/updateMeetProfile', body),
  getMeetProfile: () =>
    http.get<{ set: boolean; gender?: string; birthday?: string }>('/user/getMeetProfile'),

  /** `qrcode` is the text to draw as a code. */
  async getMyQrcode() {
    const reply = await http.get('/user/getMyQrcode');
    const code = asTexts(reply, 'qrcode', 'userNickname', 'userAvatar');
    if (!code.qrcode) throw new Error('no code in the answer');
    return code;
  },

  editReport: (report: AbuseReport) => http.post('/user/editReport', report),
};
