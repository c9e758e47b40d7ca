import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';
import { platformName } from '@/platform/runningApp';
import { useScreenActive } from './useScreenActive';

/** Takes Android's back button from the navigation, while the screen is in front and there is an action for it. */
export function useHardwareBack(action: (() => void) | null): void {
  const listens = useScreenActive() && action !== null && platformName() === 'android';
  const act = useEffectEvent(() => action?.());
  useEffect(() => {
    if (!listens) return;
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      act();
      return true;
    });
    return () => subscription.remove();
  }, [listens]);
}
