/** Friends: finding people, asking them, lists, remarks and the blacklist. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { friendHandlers } from './commands';
import { addFriendRoutes } from './routes';

export const friends = (context: Context): Feature => ({
  api: api => addFriendRoutes(api, context),
  commands: friendHandlers(context),
});
