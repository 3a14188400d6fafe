/** Animated's `useNativeDriver`: a phone moves things on its drawing thread. */
export const nativeDriver = true;
