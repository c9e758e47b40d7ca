import type { ReactNode } from 'react';
import { WindowLayer } from '../layer/WindowLayer';

/** Draws its children in a layer above everything. */
export function LayoutPortal({
  onRequestClose,
  initialFocus,
  children,
}: {
  onRequestClose: () => void;
  /** See `WindowLayer`. */
  initialFocus?: number;
  children: ReactNode;
}) {
  return (
    <WindowLayer visible onRequestClose={onRequestClose} initialFocus={initialFocus}>
      {children}
    </WindowLayer>
  );
}
