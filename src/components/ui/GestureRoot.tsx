/** Browsers hand gestures out by themselves; loading the gesture library can wait for the first that needs it. */
import type { ReactNode } from 'react';

export function GestureRoot({ children }: { children: ReactNode }) {
  return children;
}
