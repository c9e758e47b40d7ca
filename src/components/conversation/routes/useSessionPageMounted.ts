import { useIsFocused, useRoute } from 'expo-router';
import { useEffect, useSyncExternalStore } from 'react';
import { sessionMountLru } from './sessionMountLru';

/** Whether the route's screen draws its conversation, or lies too deep in the stack for that. */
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
  // The list hears of the focus only after the screen has been drawn.
  return isFocused || isMounted;
}
