import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

/** Inside the app no `zIndex` reaches above a dialog, which stands beside it in the page. */
export const aboveDialogs = (floating: ReactNode) => createPortal(floating, document.body);
