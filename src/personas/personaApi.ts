/** The main server's "/persona" calls. */
import { CloudApiError, http } from '../auth/http/http';
import { HttpError } from '../auth/http/restClient';
import { path } from '../core/path';
import { asList, isFields } from '../core/read';
import type { FileForm } from '../platform/network/sendFile.types';
import { type Persona, type PersonaInput, readPersona } from './persona';

export const personaApi = {
  getPersonaList: async () => asList(await http.get('/persona/list')).map(readPersona),

  async getPersonaById(id: string): Promise<Persona> {
    const reply = await http.get(path`/persona/${id}`);
    // An empty form in its place would be saved over the persona.
    if (!isFields(reply)) throw new Error('The reply holds no persona');
    return readPersona(reply);
  },

  createPersona: (input: PersonaInput) => http.post<unknown>('/persona/create', input),
  updatePersona: (id: string, input: PersonaInput) =>
    http.post<unknown>(path`/persona/${id}/update`, input),
  deletePersona: (id: string) => http.post<unknown>(path`/persona/${id}/delete`),
  setPersonaEnabled: (id: string, enabled: boolean) =>
    http.post<unknown>(path`/persona/${id}/enable`, undefined, { params: { enabled } }),
  uploadNovel: (form: FileForm) => http.post<unknown>('/persona/novel/upload', form),
  directChat: (id: string, body: object) => http.post<unknown>(path`/persona/${id}/chat`, body),

  /** Empty for who has never saved one. */
  getUserProfile: async () =>
    readPersona(
      await http.get('/persona/user-profile').catch(error => {
        if (!saysThereIsNone(error)) throw error;
      }),
    ),
  saveUserProfile: (input: PersonaInput) => http.post<unknown>('/persona/user-profile/save', input),
};

/** After any other failure there may be a profile, which an empty form would be saved over. */
const saysThereIsNone = (error: unknown) =>
  error instanceof CloudApiError || (error instanceof HttpError && error.status < 500);
