/** What the operator publishes to every phone. */
import { http } from '../../auth/http/http';
import { asList, asTexts } from '../../core/read';

export const webApi = {
  getWebConfigList: async () =>
    asList(await http.get('/web/getWebConfigList')).map(entry => asTexts(entry, 'name', 'value')),

  getCustomPageDetail: (id: string): Promise<unknown> =>
    http.get('/web/getCustomPageDetail', { params: { id } }),
};
