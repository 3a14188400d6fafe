/** Groups: founding and managing them, and who is in them. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { groupHandlers } from './commands';
import { addGroupRoutes } from './routes';

export const groups = (context: Context): Feature => ({
  api: api => addGroupRoutes(api, context),
  commands: groupHandlers(context),
});
