import { useLayoutEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, View } from 'react-native';

/**
 * The width of a view in whole points, known before its first paint; 0 while it is hidden. Spread `view` over the view.
 * With the right `expected` width, nothing changes its size after the first render.
 */
export function useOwnWidth(expected = 0) {
  const [width, setWidth] = useState(expected);
  const ref = useRef<View>(null);
  // The layout event fires after the first paint, so content that depends on the width would appear late.
  useLayoutEffect(() => {
    setWidth(Math.floor(ref.current?.getBoundingClientRect().width ?? 0));
  }, []);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => setWidth(Math.floor(nativeEvent.layout.width));
  return { width, view: { ref, onLayout } };
}
