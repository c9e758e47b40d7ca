import type { ReactNode } from 'react';
import { WindowLayer } from '../layer/WindowLayer';

/** Renders its children in a layer above the page. */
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
