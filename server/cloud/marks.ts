/** What each person has lately had to do with, and what they have starred. */

import { shared } from '../feature';
import { collection } from '../records/collection';

interface Mark {
  id: string;
  userId: string;
  nodeId: string;
}

export const marksOf = shared(({ database }) => {
  function list(table: string) {
    const marks = collection<Mark>(database, table);
    const remove = (userId: string, nodeId: string) => marks.remove(`${userId}:${nodeId}`);
    return {
      remove,
      add(userId: string, nodeId: string): void {
        remove(userId, nodeId);
        marks.put({ id: `${userId}:${nodeId}`, userId, nodeId });
      },
      /** The ids of the nodes, the one added last first. Some may be gone by now. */
      of: (userId: string) =>
        marks
          .find(mark => mark.userId === userId, userId)
          .map(({ nodeId }) => nodeId)
          .reverse(),
    };
  }
  return { recent: list('cloud_recent'), favorites: list('cloud_favorites') };
});
