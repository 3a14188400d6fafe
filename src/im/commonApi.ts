/** The main server's "/common" and "/session" calls. */
import { http } from '../auth/http/http';
import { asTexts } from '../core/read';

/** Temporary credentials for one upload. They are never stored or logged. */
export type StsToken = ReturnType<typeof readStsToken>;

const get = (path: string, params?: object) => http.get<unknown>(path, { params });

export const commonApi = {
  getStsToken: async (): Promise<StsToken> => readStsToken(await get('/common/getStsToken')),

  getAreaList: (parentId: string) => get('/common/getAreaList', { parentId }),
  getLogisticsCompanyList: () => get('/common/getLogisticsCompanyList'),
  getPlatformMsgUser: (msgUserId: string) => get('/common/getPlatformMsgUser', { msgUserId }),
  getNormalMsgUser: (userId: string) => get('/common/getNormalMsgUser', { userId }),
  getJobPage: ({ page = 1, size = 20, keyword }: JobPageRequest = {}) =>
    http.post<unknown>('/common/getJobPage', { page, size, keyword }),
  editJobApply: (body: object) => http.post<unknown>('/common/editJobApply', body),
  getCommonQrcode: (body: object) => http.post<unknown>('/common/getCommonQrcode', body),

  editSessionSorts: (id: string, sorts: number) => get('/session/editSessionSorts', { id, sorts }),
  editSessionRemark: (id: string, remark: string) =>
    get('/session/editSessionRemark', { id, remark }),
  editSessionMute: (id: string, mute: 0 | 1) => get('/session/editSessionMute', { id, mute }),
  readSession: (id: string) => get('/session/readSession', { id }),
  deleteSession: (id: string) =>
    http.post<unknown>('/session/deleteSession', undefined, { params: { id } }),
};

interface JobPageRequest {
  page?: number;
  size?: number;
  keyword?: string;
}

const readStsToken = (value: unknown) =>
  asTexts(value, 'urlPrefix', 'bucket', 'accessKeyId', 'accessKeySecret', 'securityToken');
