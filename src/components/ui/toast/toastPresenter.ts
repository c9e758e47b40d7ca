/** Shows one short notice at a time for the whole app: a new one replaces the last. */
import { useSyncExternalStore } from 'react';
import { createListeners } from '@/utils/listeners';
import type { IconName } from '../icons/Icon';

export type ToastContent = { title: string; message?: string; position: 'top' | 'bottom' } & (
  | { type: 'success' | 'error' | 'progress' }
  | { type: 'action'; icon: IconName; actionLabel?: string; onAction?: () => void; testID?: string }
);
export type Toast = ToastContent & {
  id: number;
  /** Distance from the window's lower edge, for a toast that is shown there. */
  bottom: number;
};

/** The least distance of a toast from the lower edge. */
const BOTTOM_MIN = 140;
let inputHeight = 0;

/** Reports the height of an input at the window's lower edge, which no toast may cover. */
export function noteInputHeight(height: number): void {
  inputHeight = height;
}

let current: Toast | null = null;
let lastId = 0;
let timer: ReturnType<typeof setTimeout> | undefined;
const listeners = createListeners('toast');

/** Returns the function that dismisses this notice, and tells whether it still showed. */
export function presentToast(content: ToastContent, durationMs: number): () => boolean {
  clearTimeout(timer);
  timer = setTimeout(dismissToast, durationMs);
  const id = ++lastId;
  show({ ...content, id, bottom: Math.max(BOTTOM_MIN, inputHeight) });
  return () => {
    const isShown = current?.id === id;
    if (isShown) dismissToast();
    return isShown;
  };
}

export function dismissToast(): void {
  clearTimeout(timer);
  show(null);
}

export function useCurrentToast(): Toast | null {
  return useSyncExternalStore(listeners.subscribe, currentToast, currentToast);
}

export function currentToast(): Toast | null {
  return current;
}

function show(toast: Toast | null): void {
  current = toast;
  listeners.emit();
}
