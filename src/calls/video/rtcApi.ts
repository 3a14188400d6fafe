import { http } from '../../auth/http/http';
import { asFields, asTexts } from '../../core/read';

/** What lets the user into video rooms. It is held for one call and never logged. */
export interface RtcConfig {
  enabled: boolean;
  sdkAppId: string;
  userId: string;
  userSig: string;
}

export const rtcApi = {
  async getConfig(): Promise<RtcConfig> {
    const reply = await http.get('/rtc/config');
    const enabled = asFields(reply).enabled === true;
    return { enabled, ...asTexts(reply, 'sdkAppId', 'userId', 'userSig') };
  },
};
