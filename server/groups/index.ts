/** Groups: founding and managing them, who is in them, and their robots. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { groupHandlers } from './commands';
import { addFaceToFaceRoutes } from './faceToFace';
import { membershipOf } from './membership';
import { addBotRoutes } from './robots/bots';
import { webhooks } from './robots/webhooks';
import { addGroupRoutes } from './routes';
import { seedOwnGroup } from './seed';

export function groups(context: Context): Feature {
  const hooks = webhooks(context);
  context.accounts.onClose(membershipOf(context).quitAll);
  context.accounts.onChange(membershipOf(context).renewPicture);
  return {
    api(api) {
      addGroupRoutes(api, context);
      addFaceToFaceRoutes(api, context);
      addBotRoutes(api, context);
      hooks.api(api);
    },
    seed({ people, hasHistory }) {
      if (hasHistory) seedOwnGroup(context, people);
    },
    publicApi: hooks.publicApi,
    commands: groupHandlers(context),
  };
}
