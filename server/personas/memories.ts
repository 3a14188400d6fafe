/** What assistants remember: facts that they were told ("short") and the work that they did ("long"). */

import { shared } from '../feature';
import { collection } from '../records/collection';
import type { Persona } from './personas';

interface Memory {
  id: string;
  personaId: string;
  source: 'short' | 'long';
  category: string;
  content: string;
}

export const memoriesOf = shared(({ database, nextId }) => {
  const records = collection<Memory>(database, 'assistant_memories', { owner: 'personaId' });
  const { of } = records;

  return {
    of,
    remove: records.remove,

    /** False when the assistant may not remember. */
    add({ id, details }: Persona, memory: Omit<Memory, 'id' | 'personaId'>): boolean {
      if (details.memoryEnabled) records.put({ id: nextId(), personaId: id, ...memory });
      return details.memoryEnabled;
    },

    removeAllOf(personaId: string): void {
      for (const { id } of of(personaId)) records.remove(id);
    },
  };
});
