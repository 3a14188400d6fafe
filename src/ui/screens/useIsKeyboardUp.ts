import { useEffect, useState } from 'react';
import { keyboard } from '../../platform/input/keyboard';

/** While it is, it covers the system's own area at the bottom edge. */
export function useIsKeyboardUp(): boolean {
  const [isUp, setIsUp] = useState(false);
  useEffect(() => {
    const stopShown = keyboard.onShown(() => setIsUp(true));
    const stopHidden = keyboard.onHidden(() => setIsUp(false));
    return () => {
      stopShown();
      stopHidden();
    };
  }, []);
  return isUp;
}
