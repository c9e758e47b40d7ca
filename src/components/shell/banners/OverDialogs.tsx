/** Takes its children out of the page, where they would lie under every dialog whatever their `zIndex`. */
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

export function OverDialogs({ children }: { children: ReactNode }) {
  return createPortal(children, document.body);
}
