import { useEffect, useEffectEvent } from 'react';
import { closeOnHistoryMove } from '@/components/ui/layer/historyMoves';

/** Lets a browser's Back close what lies over the page without being a `WindowLayer`. Pass null while it is closed. */
export function useBrowserBack(close: (() => void) | null): void {
  const isOpen = close !== null;
  const closeNow = useEffectEvent(() => close?.());
  useEffect(() => (isOpen ? closeOnHistoryMove(() => closeNow()) : undefined), [isOpen]);
}
