/** Founding a company on the main server, and its invitations on the SaaS back end. */
import { flowableHttp } from '../auth/http/flowableHttp';
import { http } from '../auth/http/http';
import { readCompanies } from '../auth/workspace/workspace';
import { asTexts, type Fields } from '../core/read';

interface NewCompany {
  companyName: string;
  account: string;
  phone: string;
  veyUserId: string;
}

interface NewInvitation {
  inviterVeyUserId: string;
  inviteeVeyUserId: string;
  companyId: string;
}

export const companyApi = {
  createCompany: async (company: NewCompany) =>
    asTexts(
      await http.post('/organization/createCompany', company, { skipCloudTenant: true }),
      'id',
      'name',
    ),

  getCompanies: async () => readCompanies(await flowableHttp.get('/vey/current')),

  createInvitation: async (invitation: NewInvitation) =>
    asTexts(await flowableHttp.post('/vey/invitation/create', invitation), 'invitationUrl'),

  acceptInvitation: (body: Fields) => flowableHttp.post('/vey/invitation/accept', body),
  rejectInvitation: (body: Fields) => flowableHttp.post('/vey/invitation/reject', body),
  editOrganization: (body: Fields) => flowableHttp.post('/vey/editOrganization', body),
};
