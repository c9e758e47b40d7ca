/** Sets of listeners. One that throws is logged, and stops neither the others nor the code that emitted. */

import { errorText } from './errorText';
import { frontendLog } from './tauri';

type Listener<Args extends unknown[]> = (...args: Args) => void;

export type Listeners<Args extends unknown[]> = {
  /** Returns the function that unsubscribes. Needs no `this`, so it can be handed to `useSyncExternalStore`. */
  subscribe(listener: Listener<Args>): () => void;
  /** Calls the listeners that were subscribed when the call began, in the order of their subscription. */
  emit(...args: Args): void;
  size(): number;
  clear(): void;
};

type Options = {
  /** Whether a function that subscribes twice is called once. */
  mergesSame?: boolean;
};

/** The name stands in the log when a listener throws. */
export function createListeners<Args extends unknown[] = []>(
  name: string,
  { mergesSame = false }: Options = {},
): Listeners<Args> {
  // An object for each subscription, so that the same function can subscribe twice.
  const subscriptions = new Set<{ listener: Listener<Args> }>();
  return {
    subscribe(listener) {
      const same = mergesSame && [...subscriptions].find((subscribed) => subscribed.listener === listener);
      const subscription = same || { listener };
      subscriptions.add(subscription);
      return () => {
        subscriptions.delete(subscription);
      };
    },
    emit(...args) {
      for (const { listener } of [...subscriptions]) {
        try {
          listener(...args);
        } catch (error) {
          frontendLog(`${name} listener failed: ${errorText(error)}`, 'warn');
        }
      }
    },
    size: () => subscriptions.size,
    clear: () => subscriptions.clear(),
  };
}

/** A set of listeners for each key, such as a session's id. A key is forgotten with its last listener. */
export function createKeyedListeners<Key, Args extends unknown[] = []>(name: string, options?: Options) {
  const byKey = new Map<Key, Listeners<Args>>();
  return {
    subscribe(key: Key, listener: Listener<Args>): () => void {
      const listeners = byKey.get(key) ?? createListeners<Args>(name, options);
      byKey.set(key, listeners);
      const unsubscribe = listeners.subscribe(listener);
      return () => {
        unsubscribe();
        if (byKey.get(key)?.size() === 0) byKey.delete(key);
      };
    },
    emit(key: Key, ...args: Args): void {
      byKey.get(key)?.emit(...args);
    },
  };
}
