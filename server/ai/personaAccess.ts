/** Who may talk to which persona: the one place that decides it for the voice conversation. */
import { UserRoleEnum } from '../../src/im/people/bots';
import type { Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import { findPerson } from '../people';

/** What the persona is told about itself; undefined when this user has no such persona. */
export function promptOfPersona(
  context: Context,
  { userId, personaUsername }: { userId: string; personaUsername: string },
): string | undefined {
  const persona = findPerson(context.accounts, personaUsername);
  if (persona?.roleId !== UserRoleEnum.ROLE_PERSONA) return undefined;
  if (friendshipsOf(context).refusalToWrite(userId, personaUsername)) return undefined;
  return `你是${persona.nickname}。${persona.signature}`;
}
