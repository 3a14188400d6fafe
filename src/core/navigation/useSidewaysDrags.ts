import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';

/**
 * For what a finger drags sideways without a scroll view. Newer iPhones take any drag to the right for
 * the way back, wherever it begins; from now on only one from the screen's edge.
 */
export function useSidewaysDrags(): void {
  const navigation = useNavigation();
  useEffect(() => {
    navigation.setOptions({ fullScreenGestureEnabled: false });
    return () => navigation.setOptions({ fullScreenGestureEnabled: undefined });
  }, [navigation]);
}
