/** The app's one place for short notices: the newest takes the place of the one before. */
import { useSyncExternalStore } from 'react';
import { createListeners } from '@/utils/listeners';
import type { IconName } from '../icons/Icon';

export type ToastContent = { title: string; message?: string; position: 'top' | 'bottom' } & (
  | { type: 'success' | 'error' | 'progress' }
  | { type: 'action'; icon: IconName; actionLabel?: string; onAction?: () => void; testID?: string }
);
export type Toast = ToastContent & {
  id: number;
  /** How much of the window's lower edge it leaves free, when it stands there. */
  bottom: number;
};

/** A toast at the lower edge stands at least so high. */
const BOTTOM_MIN = 140;
let inputHeight = 0;

/** What stands at the window's lower edge to be typed into: no toast goes there. */
export function noteInputHeight(height: number): void {
  inputHeight = height;
}

let current: Toast | null = null;
let lastId = 0;
let timer: ReturnType<typeof setTimeout> | undefined;
const listeners = createListeners('toast');

/** Gives the function that takes this notice away, if it is still there. */
export function presentToast(content: ToastContent, durationMs: number): () => void {
  clearTimeout(timer);
  timer = setTimeout(dismissToast, durationMs);
  const id = ++lastId;
  show({ ...content, id, bottom: Math.max(BOTTOM_MIN, inputHeight) });
  return () => {
    if (current?.id === id) dismissToast();
  };
}

export function dismissToast(): void {
  clearTimeout(timer);
  show(null);
}

export function useCurrentToast(): Toast | null {
  return useSyncExternalStore(listeners.subscribe, currentToast, currentToast);
}

function currentToast(): Toast | null {
  return current;
}

function show(toast: Toast | null): void {
  current = toast;
  listeners.emit();
}
