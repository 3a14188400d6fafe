import type { ReactNode } from 'react';

/** Covers the whole app, fades in and out, and keeps the focus and the back key for its content. */
export interface ModalLayerProps {
  visible: boolean;
  /** Names it for screen readers. */
  label?: string;
  /** The back key or Escape was pressed. */
  onClose(): void;
  /** It stays when the others are closed for a screen. */
  isKept?: boolean;
  children: ReactNode;
}
