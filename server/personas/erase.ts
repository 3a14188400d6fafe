import type { Context } from '../context';
import { memoriesOf } from './memories';
import { type Persona, personasOf } from './personas';
import { workOf } from './work';

/** With its tasks and its memory. */
export function erase(context: Context, persona: Persona): void {
  workOf(context).removeAllOf(persona.id);
  memoriesOf(context).removeAllOf(persona.id);
  personasOf(context).remove(persona);
}

/** A user's personas, and what the user told them about themselves. */
export function eraseAllOf(context: Context, ownerId: string): void {
  const personas = personasOf(context);
  for (const persona of personas.of(ownerId)) erase(context, persona);
  personas.profiles.remove(ownerId);
}
