/** Browsers need no root view for gestures, so the gesture library loads with the first view that uses it. */
import type { ReactNode } from 'react';

export function GestureRoot({ children }: { children: ReactNode }) {
  return children;
}
