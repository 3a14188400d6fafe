/** Personas in the cache, and the changes that keep it current. Screens run those with `useAction`. */

import { useQuery } from '@tanstack/react-query';
import { queryClient } from '../core/query/queryClient';
import { useFriendStore } from '../im/people/friendStore';
import { discardPickedCopy } from '../media/pick/pickedCopy';
import { formWithFile } from '../platform/network/sendFile';
import type { LocalFile } from '../platform/network/sendFile.types';
import type { PersonaInput } from './persona';
import { personaApi } from './personaApi';

const PERSONAS = ['personas'];
const USER_PROFILE = ['userPersonaProfile'];

/** For what a screen loads when it opens, and forgets when it closes. */
export const UNCACHED = {
  gcTime: 0,
  retry: false,
  refetchOnWindowFocus: false,
  refetchOnReconnect: false,
} as const;

export const usePersonaList = () =>
  useQuery({ queryKey: PERSONAS, queryFn: personaApi.getPersonaList });

export const usePersona = (id: string) =>
  useQuery({
    queryKey: ['persona', id],
    queryFn: () => personaApi.getPersonaById(id),
    ...UNCACHED,
  });

export const useUserProfile = () =>
  useQuery({ queryKey: USER_PROFILE, queryFn: personaApi.getUserProfile, retry: false });

export const createPersona = changing(personaApi.createPersona);
export const updatePersona = changing(personaApi.updatePersona);
export const deletePersona = changing(personaApi.deletePersona);
export const setPersonaEnabled = changing(personaApi.setPersonaEnabled);

interface NovelImport {
  novel: LocalFile;
  characterName: string;
  avatarPath: string;
  relationship: string;
}

export const uploadNovel = changing(async (given: NovelImport) => {
  const form = await formWithFile('file', given.novel);
  form.append('characterName', given.characterName);
  await formWithFile(
    'avatar',
    { uri: given.avatarPath, name: 'avatar.png', type: 'image/png' },
    form,
  );
  form.append('relationship', given.relationship);
  await personaApi.uploadNovel(form);
  for (const uri of [given.novel.uri, given.avatarPath]) void discardPickedCopy(uri);
});

export async function saveUserProfile(input: PersonaInput): Promise<void> {
  await personaApi.saveUserProfile(input);
  // The form is filled once, so the next one must find either the new profile or none.
  void queryClient.resetQueries({ queryKey: USER_PROFILE });
}

/** A persona is also one of the user's friends. */
function changing<Args extends unknown[]>(request: (...args: Args) => Promise<unknown>) {
  return async (...args: Args): Promise<void> => {
    await request(...args);
    useFriendStore.getState().setNeedsRefresh(true);
    void queryClient.invalidateQueries({ queryKey: PERSONAS });
  };
}
