/** Gender and birthday, given once and for good. The signed-in user keeps a copy. */
import { useAuthStore } from '../../auth/authStore';
import { CloudApiError } from '../../auth/http/http';
import { userApi } from '../../auth/userApi';
import { asFields, asTexts } from '../../core/read';
import { MeetRefusal } from './meetApi';

export interface MeetProfile {
  gender: string;
  birthday: string;
}

export const NO_PROFILE: MeetProfile = { gender: '', birthday: '' };

/** Undefined when the server has none. */
export async function loadMeetProfile(): Promise<MeetProfile | undefined> {
  const reply = await userApi.getMeetProfile();
  const profile = asTexts(reply, 'gender', 'birthday');
  if (isComplete(profile)) useAuthStore.getState().updateUser(profile);
  return asFields(reply).set === true ? profile : undefined;
}

/** Gives the one that holds: not the given one, when another was stored meanwhile. */
export async function saveMeetProfile(profile: MeetProfile): Promise<MeetProfile> {
  try {
    await userApi.updateMeetProfile(profile);
  } catch (error) {
    const stored = wasSetBefore(error) && (await loadMeetProfile().catch(() => undefined));
    if (stored && isComplete(stored)) return stored;
    throw error;
  }
  useAuthStore.getState().updateUser(profile);
  return profile;
}

export const isComplete = ({ gender, birthday }: MeetProfile) => gender !== '' && birthday !== '';

export const wasSetBefore = (error: unknown) =>
  error instanceof CloudApiError && error.code === MeetRefusal.profileIsSet;
