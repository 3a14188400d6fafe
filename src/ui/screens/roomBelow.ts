import { createContext, useContext } from 'react';
import { type EdgeInsets, SafeAreaInsetsContext } from 'react-native-safe-area-context';

/**
 * How much lies free below what stands here, where the system draws its own bar over the app. Null
 * where nobody has kept that clear yet.
 */
export const RoomBelow = createContext<number | null>(null);

const NONE: EdgeInsets = { top: 0, right: 0, bottom: 0, left: 0 };

/** What the system draws over at each edge of the window. */
export const useEdges = () => useContext(SafeAreaInsetsContext) ?? NONE;
