/** A browser has no drawing thread of its own for Animated, which would warn. */
export const nativeDriver = false;
