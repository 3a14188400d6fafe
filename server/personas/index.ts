/** Chat partners that a user designs, and assistants that work for them. Scripts play both. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { addAssistantRoutes } from './assistantRoutes';
import { addComputerRoutes } from './computers';
import { answer } from './conversation';
import { addPersonaRoutes } from './personaRoutes';
import { workOf } from './work';

export function personas(context: Context): Feature {
  const work = workOf(context);
  return {
    api(api) {
      addPersonaRoutes(api, context);
      addAssistantRoutes(api, context);
      addComputerRoutes(api, context);
    },
    onDirectMessage: message => answer(context, message),
    stop: work.stop,
  };
}
