/** Each dialog of a phone is a window of its own, so the app can draw nothing above it. */
import type { ReactNode } from 'react';

export function OverDialogs({ children }: { children: ReactNode }) {
  return children;
}
