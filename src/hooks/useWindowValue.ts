/** Values that are derived from the window's size. The caller only renders when the value itself changes. */
import { useSyncExternalStore } from 'react';
import { Dimensions, type ScaledSize } from 'react-native';
import { fullWindowSize } from '@/platform/fullWindow';

type WindowValue = string | number | boolean;

/** In browsers, the size is that of the part which a soft keyboard leaves visible. */
export function useWindowValue<T extends WindowValue>(read: (window: ScaledSize) => T): T {
  return useOnResize(() => read(Dimensions.get('window')));
}

/** For what decides which views there are: a keyboard must not change that, since they would lose their state. */
export function useFullWindowValue<T extends WindowValue>(
  read: (window: Pick<ScaledSize, 'width' | 'height'>) => T,
): T {
  return useOnResize(() => read(fullWindowSize()));
}

function useOnResize<T>(current: () => T): T {
  return useSyncExternalStore(subscribe, current, current);
}

function subscribe(listener: () => void): () => void {
  const subscription = Dimensions.addEventListener('change', listener);
  return () => subscription.remove();
}
