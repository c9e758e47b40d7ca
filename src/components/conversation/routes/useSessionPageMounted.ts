import { useIsFocused, useRoute } from 'expo-router';
import { useEffect, useSyncExternalStore } from 'react';
import { sessionMountLru } from './sessionMountLru';

/** Whether the route's screen should render its conversation, or is too deep in the stack. */
export function useSessionPageMounted(): boolean {
  const { key } = useRoute();
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) sessionMountLru.focus(key);
  }, [key, isFocused]);
  useEffect(() => () => sessionMountLru.remove(key), [key]);
  const isMounted = useSyncExternalStore(
    sessionMountLru.subscribe,
    () => sessionMountLru.isMounted(key),
    () => true,
  );
  // The list is only updated after the focused screen has rendered.
  return isFocused || isMounted;
}
