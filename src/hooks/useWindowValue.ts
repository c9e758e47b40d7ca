/** One value that follows from the window's size. Only a change of the value itself draws the caller again. */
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
