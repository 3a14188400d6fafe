/** Gender and birthday, given once and for good. The signed-in user keeps a copy. */
import { useAuthStore } from '../../auth/authStore';
import { CloudApiError } from '../../auth/http/http';
import { userApi } from '../../auth/userApi';
import { logWarn } from '../../core/log';
import { asFields, asTexts } from '../../core/read';
import { MeetRefusal } from './meetApi';

export interface MeetProfile {
  gender: string;
  birthday: string;
}

export const NO_PROFILE: MeetProfile = { gender: '', birthday: '' };

/** Resolves to whether the server has one. */
export async function loadMeetProfile(): Promise<boolean> {
  const reply = await userApi.getMeetProfile();
  const profile = asTexts(reply, 'gender', 'birthday');
  if (profile.gender && profile.birthday) useAuthStore.getState().updateUser(profile);
  return asFields(reply).set === true;
}

/** When one was stored meanwhile, that one holds and not the one given here. */
export async function saveMeetProfile(profile: MeetProfile): Promise<void> {
  try {
    await userApi.updateMeetProfile(profile);
    useAuthStore.getState().updateUser(profile);
  } catch (error) {
    const isSet = error instanceof CloudApiError && error.code === MeetRefusal.profileIsSet;
    if (!isSet) throw error;
    await loadMeetProfile().catch(failure => logWarn('[meet] No stored profile:', failure));
  }
}
