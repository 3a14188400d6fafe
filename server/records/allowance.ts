import { beijingTime } from '../../src/core/time/beijingTime';
import type { Context } from '../context';
import { collection } from './collection';

/** What somebody, or something, may do so many times a day. The day ends at midnight in Beijing. */
export function dailyAllowance(context: Context, name: string, perDay: number) {
  const records = collection<{ id: string; day: string; used: number }>(context.database, name);
  const today = () => beijingTime(context.now()).slice(0, 10);
  function usedBy(id: string): number {
    const record = records.get(id);
    return record?.day === today() ? record.used : 0;
  }
  const left = (id: string) => Math.max(perDay - usedBy(id), 0);
  const use = (id: string) => void records.put({ id, day: today(), used: usedBy(id) + 1 });
  return {
    left,
    use,
    /** False when nothing is left. */
    take(id: string): boolean {
      if (left(id) === 0) return false;
      use(id);
      return true;
    },
  };
}
