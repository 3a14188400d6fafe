/** What floats above all screens makes way while the one in front is full of small controls. */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { create } from 'zustand';

const useCrowds = create(() => 0);

export const useIsScreenCrowded = () => useCrowds(count => count > 0);

export function useCrowdsScreen(isCrowding: boolean): void {
  useFocusEffect(
    useCallback(() => {
      if (!isCrowding) return;
      useCrowds.setState(count => count + 1);
      return () => useCrowds.setState(count => count - 1);
    }, [isCrowding]),
  );
}
