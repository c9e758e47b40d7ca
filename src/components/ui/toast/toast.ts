/** Shows short notices over the screen, from any code. */
import { failureWords, outcomeUnknownWords } from '@/text/failureWords';
import type { IconName } from '../icons/Icon';
import { presentToast } from './toastPresenter';

export type ToastRequest = {
  /** Use "progress" for work under way. */
  type?: 'success' | 'error' | 'progress';
  title: string;
  message?: string;
  durationMs?: number;
};

export type ActionToastRequest = {
  title: string;
  message?: string;
  /** Without it, there is no button. */
  actionLabel?: string;
  onAction?: () => void;
  icon?: IconName;
  position?: 'top' | 'bottom';
  durationMs?: number;
  testID?: string;
};

export function showToast({ type = 'success', durationMs = 4000, title, message }: ToastRequest): void {
  const words =
    type === 'error' && message
      ? (outcomeUnknownWords(message) ?? { title, message: failureWords(message) })
      : { title, message };
  presentToast({ ...words, type, position: 'top' }, durationMs);
}

/** Returns the function that dismisses the notice, and tells whether it still showed. */
export function showActionToast({
  icon = 'warning-outline',
  position = 'top',
  durationMs = 8000,
  ...rest
}: ActionToastRequest): () => boolean {
  return presentToast({ ...rest, type: 'action', icon, position }, durationMs);
}
