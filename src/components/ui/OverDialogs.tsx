/** Renders its children in a layer above all dialogs, which no `zIndex` within the page could achieve. */
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

export function OverDialogs({ children }: { children: ReactNode }) {
  return createPortal(children, document.body);
}
