import { beijingTime } from '../../src/core/time/beijingTime';
import type { Context } from '../context';
import { collection } from '../records/collection';

/** What everybody may do so many times a day. The day ends at midnight in Beijing. */
export function dailyAllowance(context: Context, name: string, perDay: number) {
  const records = collection<{ id: string; day: string; used: number }>(context.database, name);
  const today = () => beijingTime(context.now()).slice(0, 10);
  function usedBy(userId: string): number {
    const record = records.get(userId);
    return record?.day === today() ? record.used : 0;
  }
  return {
    left: (userId: string) => Math.max(perDay - usedBy(userId), 0),
    use: (userId: string) =>
      void records.put({ id: userId, day: today(), used: usedBy(userId) + 1 }),
  };
}
