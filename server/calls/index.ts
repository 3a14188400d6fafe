/** Voice and video calls. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { callHandlers } from './signals';

export const calls = (context: Context): Feature => ({ commands: callHandlers(context) });
