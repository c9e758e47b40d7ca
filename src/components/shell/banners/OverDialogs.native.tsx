/** A phone's dialogs are windows of their own: nothing of the app lies over them. */
import type { ReactNode } from 'react';

export function OverDialogs({ children }: { children: ReactNode }) {
  return children;
}
