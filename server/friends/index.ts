/** Friends: finding people, asking them, lists, remarks and the blacklist. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { friendHandlers } from './commands';
import { friendshipsOf } from './friendships';
import { addFriendRoutes } from './routes';

export const friends = (context: Context): Feature => ({
  api: api => addFriendRoutes(api, context),
  commands: friendHandlers(context),
  /** The colleagues who can't sign in are nobody's friends yet; one of them has asked. */
  seed({ people, hasHistory }) {
    const [receiver, applicant] = [people.at(0)?.id, people.at(-1)?.id];
    if (!hasHistory || !receiver || !applicant) return;
    const message = '你好，我是武汉办公室的吴昊';
    friendshipsOf(context).apply({
      applicant,
      receiver,
      message,
      customerStatus: 0,
      tenantId: null,
    });
  },
});
