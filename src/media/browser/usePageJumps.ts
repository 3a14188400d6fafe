import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import {
  consequenceOf,
  openJumpTarget,
  parseTopicNavigateMessage,
} from '../../core/navigation/jumpTargets';
import { confirm } from '../../ui';

/** Opens the screens that a page asks for, as long as the person looks at the page. */
export function usePageJumps() {
  const navigation = useNavigation();
  // Not again after a refusal: a page that goes on asking would not let the person leave.
  const mayAsk = useRef(true);

  return async (message: string): Promise<void> => {
    const target = parseTopicNavigateMessage(message);
    if (!target || !navigation.isFocused()) return;
    const consequence = consequenceOf(target);
    if (consequence) {
      if (!mayAsk.current) return;
      mayAsk.current = false;
      mayAsk.current = await confirm('该网页想打开应用内的功能', consequence, {
        confirmText: '打开',
      });
      if (!mayAsk.current || !navigation.isFocused()) return;
    }
    openJumpTarget(target);
  };
}
