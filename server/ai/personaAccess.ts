/** Who may talk to which persona: the one place that decides it for the voice conversation. */
import type { Context } from '../context';
import { personasOf, promptOf } from '../personas/personas';

/** What the persona is told about itself; undefined when this user has no such persona switched on. */
export function promptOfPersona(
  context: Context,
  { userId, personaUsername }: { userId: string; personaUsername: string },
): string | undefined {
  const personas = personasOf(context);
  const persona = personas.get(personaUsername);
  const isOwn = persona?.ownerId === userId && persona.type === 'character';
  return isOwn && personas.isEnabled(persona) ? promptOf(persona) : undefined;
}
