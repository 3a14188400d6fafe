import { useEffect, useState } from 'react';
import { keyboard } from '../../platform/input/keyboard';
import { useEdges } from './roomBelow';

/** What the system draws over at the bottom edge. The keyboard covers that while it is up. */
export function useBottomEdge(): number {
  const { bottom } = useEdges();
  const [isKeyboardUp, setIsKeyboardUp] = useState(false);
  useEffect(() => {
    const stopShown = keyboard.onShown(() => setIsKeyboardUp(true));
    const stopHidden = keyboard.onHidden(() => setIsKeyboardUp(false));
    return () => {
      stopShown();
      stopHidden();
    };
  }, []);
  return isKeyboardUp ? 0 : bottom;
}
