import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import {
  consequenceOf,
  openJumpTarget,
  parseTopicNavigateMessage,
} from '../../core/navigation/jumpTargets';
import { confirm } from '../../ui';

/**
 * Milliseconds. So long a person who comes back to the page can leave it too, before it leads them on
 * again: one that goes on sending them away would hold them for ever.
 */
const TIME_TO_LEAVE = 2000;

/** Opens the screens that a page asks for, as long as the person looks at the page. */
export function usePageJumps() {
  const navigation = useNavigation();
  // Not again after a refusal: a page that goes on asking would not let the person leave.
  const mayAsk = useRef(true);
  const hasLed = useRef(false);
  const cameBackAt = useRef(0);
  useFocusEffect(
    useCallback(() => {
      if (hasLed.current) cameBackAt.current = Date.now();
    }, []),
  );

  return async (message: string): Promise<void> => {
    const target = parseTopicNavigateMessage(message);
    if (!target || !navigation.isFocused()) return;
    if (Date.now() - cameBackAt.current < TIME_TO_LEAVE) return;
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
