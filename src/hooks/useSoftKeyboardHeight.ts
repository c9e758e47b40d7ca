import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';

/** 0 while not enabled, and in browsers: there the window's own height shrinks. */
export function useSoftKeyboardHeight(enabled: boolean): number {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    if (!enabled) return;
    const subscriptions = [
      Keyboard.addListener('keyboardDidShow', (event) => setHeight(event?.endCoordinates?.height ?? 0)),
      Keyboard.addListener('keyboardDidHide', () => setHeight(0)),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
      setHeight(0);
    };
  }, [enabled]);
  return enabled ? height : 0;
}
