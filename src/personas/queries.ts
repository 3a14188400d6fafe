/** Personas in the cache, and the changes that keep it current. */

import { queryOptions, useMutation, useQuery } from '@tanstack/react-query';
import { dropFromList } from '../core/query/dropFromList';
import { ALWAYS_STALE, queryClient } from '../core/query/queryClient';
import { useChange } from '../core/query/useChange';
import { useFriendStore } from '../im/people/friendStore';
import { discardPickedCopy } from '../media/pick/pickedCopy';
import { FileForm, type LocalFile } from '../platform/network/sendFile.types';
import type { Persona, PersonaInput } from './persona';
import { personaApi } from './personaApi';

const PERSONAS = ['personas'];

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

export const userProfileQuery = queryOptions({
  queryKey: ['userPersonaProfile'],
  queryFn: personaApi.getUserProfile,
  retry: false,
  ...ALWAYS_STALE,
});

export const useUserProfile = () => useQuery(userProfileQuery);

export const useCreatePersona = () => usePersonaChange(personaApi.createPersona);

export const useUpdatePersona = () =>
  usePersonaChange(({ id, dto }: { id: string; dto: PersonaInput }) =>
    personaApi.updatePersona(id, dto),
  );

export const useDeletePersona = () =>
  usePersonaChange(async (id: string) => {
    await personaApi.deletePersona(id);
    dropFromList<Persona>(PERSONAS, persona => persona.id === id);
  });

export const useSetPersonaEnabled = () =>
  usePersonaChange(({ id, enabled }: { id: string; enabled: boolean }) =>
    personaApi.setPersonaEnabled(id, enabled),
  );

export const useUploadNovel = () => usePersonaChange(uploadNovel);

/** The list and its changes in one, for a screen that needs all of them. */
export function usePersonas() {
  const { data: personas, isLoading } = usePersonaList();
  const creation = useCreatePersona();
  const removal = useDeletePersona();
  return {
    personas,
    isLoading,
    createPersona: creation.mutateAsync,
    updatePersona: useUpdatePersona().mutateAsync,
    deletePersona: removal.mutateAsync,
    setPersonaEnabled: useSetPersonaEnabled().mutateAsync,
    isCreating: creation.isPending,
    isDeleting: removal.isPending,
  };
}

export const useSaveUserProfile = () =>
  useMutation({
    mutationFn: personaApi.saveUserProfile,
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: userProfileQuery.queryKey }),
  });

/** A persona is also one of the user's friends. */
const usePersonaChange = <Variables>(request: (variables: Variables) => Promise<unknown>) =>
  useChange(
    async (variables: Variables) => {
      await request(variables);
      useFriendStore.getState().setNeedsRefresh(true);
    },
    () => [PERSONAS],
  );

interface NovelImport {
  novel: LocalFile;
  characterName: string;
  avatarPath: string;
  relationship: string;
}

async function uploadNovel({ novel, characterName, avatarPath, relationship }: NovelImport) {
  const avatar = { uri: avatarPath, name: 'avatar.png', type: 'image/png' };
  await personaApi.uploadNovel(
    new FileForm(
      ['file', novel],
      ['characterName', characterName],
      ['avatar', avatar],
      ['relationship', relationship],
    ),
  );
  for (const uri of [novel.uri, avatarPath]) void discardPickedCopy(uri);
}
