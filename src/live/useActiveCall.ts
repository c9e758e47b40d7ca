import { useSyncExternalStore } from 'react';
import { type ActiveCallState, getActiveCall, subscribeActiveCall } from './activeCall';

/** Null when there is no call. While one lasts, its level changes many times a second. */
export function useActiveCall(): ActiveCallState | null {
  return useActiveCallValue((call) => call);
}

/** Renders only when the value changes, which is a text, a number or a flag. */
export function useActiveCallValue<Value>(select: (call: ActiveCallState | null) => Value): Value {
  const read = () => select(getActiveCall());
  return useSyncExternalStore(subscribeActiveCall, read, read);
}
