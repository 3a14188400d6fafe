import { useAction } from '../../ui';

/**
 * Picks something for a form. The album closes before the phone has made its copies: what is sent while
 * this is busy would go without them.
 */
export const usePicking = <Args extends unknown[], Picked>(
  pick: (...args: Args) => Promise<Picked>,
  onPicked: (picked: Picked, ...args: Args) => void,
) => useAction(pick, { failure: '选择失败，请重试', onDone: onPicked });
