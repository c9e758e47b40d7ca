import { type RefObject, useLayoutEffect, useRef } from 'react';

/**
 * The value of the last render, for an effect or a callback that outlives it. Put it before that effect. An effect event
 * wouldn't do: under `memo()` it would keep calling the first render's callback.
 */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
