import { useSyncExternalStore } from 'react';
import { AccessibilityInfo } from 'react-native';
import { createListeners } from '@/utils/listeners';

const listeners = createListeners('useReduceMotion');
let reduced = false;
let stopFollowing: (() => void) | null = null;

/** Whether reduced motion is switched on in the system's settings. False until the system has answered. */
export function useReduceMotion(): boolean {
  return useSyncExternalStore(subscribe, isReduced, isReduced);
}

const isReduced = () => reduced;

/** All views share one subscription: a list has many that move. */
function subscribe(listener: () => void): () => void {
  const unsubscribe = listeners.subscribe(listener);
  stopFollowing ??= follow();
  return () => {
    unsubscribe();
    if (listeners.size() > 0) return;
    stopFollowing?.();
    stopFollowing = null;
  };
}

function follow(): () => void {
  let current = true;
  const learn = (answer: boolean) => {
    if (!current || answer === reduced) return;
    reduced = answer;
    listeners.emit();
  };
  const subscription = AccessibilityInfo.addEventListener('reduceMotionChanged', learn);
  AccessibilityInfo.isReduceMotionEnabled().then(learn, () => {});
  return () => {
    current = false;
    subscription.remove();
  };
}
