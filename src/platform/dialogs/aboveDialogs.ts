import type { ReactNode } from 'react';

/** Lifts what floats over the app above its dialogs too. A phone's dialogs lie above everything. */
export const aboveDialogs = (floating: ReactNode) => floating;
