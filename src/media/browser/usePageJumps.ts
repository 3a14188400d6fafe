import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import { pause } from '../../core/async/pause';
import {
  consequenceOf,
  type JumpTarget,
  openJumpTarget,
  parseTopicNavigateMessage,
} from '../../core/navigation/jumpTargets';
import { confirm } from '../../ui';

/**
 * Milliseconds. So long a person who comes back to the page can leave it too, before it leads them on
 * again: one that goes on sending them away would hold them for ever. What they press waits as well,
 * since nobody can tell a press from the page's own wish.
 */
const TIME_TO_LEAVE = 2000;

/** Opens the screens that a page asks for, as long as the person looks at the page. */
export function usePageJumps() {
  const navigation = useNavigation();
  // Not again after a refusal: a page that goes on asking would not let the person leave.
  const mayAsk = useRef(true);
  const hasLed = useRef(false);
  const timeToLeave = useRef(Promise.resolve());
  const wanted = useRef<JumpTarget>(undefined);
  useFocusEffect(
    useCallback(() => {
      if (hasLed.current) timeToLeave.current = pause(TIME_TO_LEAVE);
      return () => {
        wanted.current = undefined;
      };
    }, []),
  );

  return async (message: string): Promise<void> => {
    const target = parseTopicNavigateMessage(message);
    if (!target || !navigation.isFocused()) return;
    wanted.current = target;
    await timeToLeave.current;
    // The person has left the page, or it asks for something else by now.
    if (wanted.current !== target) return;
    const consequence = consequenceOf(target);
    if (consequence) {
      if (!mayAsk.current) return;
      mayAsk.current = false;
      mayAsk.current = await confirm('该网页想打开应用内的功能', consequence, {
        confirmText: '打开',
      });
      if (!mayAsk.current || !navigation.isFocused()) return;
    }
    hasLed.current = true;
    openJumpTarget(target);
  };
}
