/** Friends: finding people, asking them, lists, remarks and the blacklist. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { friendHandlers } from './commands';
import { friendshipsOf } from './friendships';
import { addFriendRoutes } from './routes';

export const friends = (context: Context): Feature => ({
  api: api => addFriendRoutes(api, context),
  commands: friendHandlers(context),
  /** Of the colleagues who can't sign in, one is the first person's friend and one has asked. */
  seed({ people, hasHistory }) {
    const [receiver, friend, applicant] = [0, -2, -1].map(place => people.at(place)?.id);
    if (!hasHistory || !receiver || !friend || !applicant) return;
    friendshipsOf(context).befriend(receiver, friend);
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
