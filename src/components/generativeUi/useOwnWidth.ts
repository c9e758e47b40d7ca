import { useLayoutEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, View } from 'react-native';

/**
 * The width of a view in whole points, known before its first paint; 0 while it is hidden. Spread `view` over it. Where
 * the first render already knows the width, nothing has to grow after it.
 */
export function useOwnWidth(expected = 0) {
  const [width, setWidth] = useState(expected);
  const ref = useRef<View>(null);
  // The layout event comes after the first paint, and what needs the width would appear late.
  useLayoutEffect(() => {
    setWidth(Math.floor(ref.current?.getBoundingClientRect().width ?? 0));
  }, []);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => setWidth(Math.floor(nativeEvent.layout.width));
  return { width, view: { ref, onLayout } };
}
