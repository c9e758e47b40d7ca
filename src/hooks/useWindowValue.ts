/** A value that is derived from the window's size. The caller only renders when the value itself changes. */
import { useSyncExternalStore } from 'react';
import { Dimensions, type ScaledSize } from 'react-native';

export function useWindowValue<T extends string | number | boolean>(read: (window: ScaledSize) => T): T {
  const current = () => read(Dimensions.get('window'));
  return useSyncExternalStore(subscribe, current, current);
}

function subscribe(listener: () => void): () => void {
  const subscription = Dimensions.addEventListener('change', listener);
  return () => subscription.remove();
}
