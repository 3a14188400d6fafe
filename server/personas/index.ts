/** Chat partners that a user designs, and assistants that work for them. Scripts play both. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { addAssistantRoutes } from './assistantRoutes';
import { addComputerRoutes } from './computers';
import { answer } from './conversation';
import { eraseAllOf } from './erase';
import { addPersonaRoutes } from './personaRoutes';
import { seedPersonas } from './seed';
import { workOf } from './work';

export function personas(context: Context): Feature {
  const work = workOf(context);
  context.accounts.onClose(ownerId => eraseAllOf(context, ownerId));
  return {
    api(api) {
      addPersonaRoutes(api, context);
      addAssistantRoutes(api, context);
      addComputerRoutes(api, context);
    },
    onDirectMessage: message => answer(context, message),
    seed({ people, hasHistory }) {
      if (hasHistory) seedPersonas(context, people);
    },
    stop: work.stop,
  };
}
