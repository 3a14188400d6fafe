import { nativeDriver } from '../platform/screen/nativeDriver';

/**
 * For every animation that is looped. Any other counts as an interaction in a browser, and as long
 * as one runs, no list of the app draws more than its first rows.
 */
export const ENDLESS = { useNativeDriver: nativeDriver, isInteraction: false };
