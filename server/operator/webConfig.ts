/** Settings that the operator publishes to every phone. */

import type { Context } from '../context';
import { type Feature, shared } from '../feature';
import { collection } from '../records/collection';
import { Refusal, success } from '../replies';

interface Setting {
  /** Its name. */
  id: string;
  /** JSON text. */
  value: string;
}

export const webConfigOf = shared(context => collection<Setting>(context.database, 'webConfig'));

export const webConfig = (context: Context): Feature => {
  const settings = webConfigOf(context);
  return {
    publicApi(api) {
      api.get('/web/getWebConfigList', () =>
        success(settings.find().map(({ id, value }) => ({ name: id, value }))),
      );
      // The operator has written none.
      api.get('/web/getCustomPageDetail', () => {
        throw new Refusal('000404', '页面不存在');
      });
    },
    seed() {
      settings.put({ id: 'NSFW_GATE_SETTING', value: '{"enabled":true,"threshold":0.8}' });
    },
  };
};
