/** The application bots of a company, and which of them a group has. */
import { http } from '../../auth/http/http';
import { path } from '../../core/path';
import { asFields, asList, asTexts } from '../../core/read';

export type AppBot = ReturnType<typeof readBot>;

export const botApi = {
  async getDirectory({
    organizationId,
    keyword = '',
  }: {
    organizationId: string;
    keyword?: string;
  }) {
    const params = { organizationId, keyword, page: 1, pageSize: 100 };
    return { data: asList(asFields(await http.get('/bots', { params })).data).map(readBot) };
  },

  getDetail: async (appId: string, organizationId: string) =>
    readBot(await http.get(path`/bots/${appId}`, of(organizationId))),

  getGroupBots: async (groupId: string, organizationId: string) =>
    asList(await http.get(path`/groups/${groupId}/bots`, of(organizationId))).map(readBot),

  async installGroup(groupId: string, organizationId: string, appId: string): Promise<void> {
    await http.post(path`/groups/${groupId}/bots/${appId}`, undefined, of(organizationId));
  },

  async uninstallGroup(groupId: string, organizationId: string, appId: string): Promise<void> {
    await http.delete(path`/groups/${groupId}/bots/${appId}`, of(organizationId));
  },
};

const of = (organizationId: string) => ({ params: { organizationId } });

const readBot = (value: unknown) =>
  asTexts(value, 'appId', 'displayName', 'avatar', 'description', 'botUsername');
