import { useFocusEffect } from '@react-navigation/native';
import type { RefetchOptions } from '@tanstack/react-query';
import { useCallback } from 'react';

/** Asks again whenever the screen shows. A fetch that is under way is joined, not repeated. */
export function useRefetchOnFocus(refetch: (options: RefetchOptions) => unknown): void {
  useFocusEffect(useCallback(() => void refetch({ cancelRefetch: false }), [refetch]));
}
