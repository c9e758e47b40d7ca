import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';
import { closeOnHistoryMove } from '@/components/ui/layer/historyMoves';
import { platformName } from '@/platform/runningApp';

/**
 * Lets Back, a browser's or Android's, close what lies over the page without being a `WindowLayer`. Pass null while it is
 * closed.
 */
export function useCloseOnBack(close: (() => void) | null): void {
  const isOpen = close !== null;
  const closeNow = useEffectEvent(() => close?.());
  useEffect(() => {
    if (!isOpen) return;
    if (platformName() === 'web') return closeOnHistoryMove(() => closeNow());
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      closeNow();
      return true;
    });
    return () => subscription.remove();
  }, [isOpen]);
}
