/** Decides what a press of the composer's microphone does in each state of dictation. */
import type { StorageState } from '@/sync/store/types';

export type MicAction = 'start' | 'stop' | 'retry' | 'cancelStop' | 'refuse';

type DictationState = {
  status: StorageState['realtimeStatus'];
  mode: StorageState['realtimeMode'];
  /** The conversation into which the user is dictating. */
  boundTo: string | null;
  hasPendingRetry: boolean;
  /** The running stop has taken long enough to be cancelled. */
  canCancelStop: boolean;
};

/** Returns null if the press does nothing. */
export function micPressAction(sessionId: string, dictation: DictationState): MicAction | null {
  const { status, mode, boundTo, hasPendingRetry, canCancelStop } = dictation;
  const isMine = boundTo === sessionId;
  switch (status) {
    case 'connecting':
      if (!isMine) return 'refuse';
      return mode === 'speaking' && canCancelStop ? 'cancelStop' : null;
    case 'connected':
      return isMine ? 'stop' : 'refuse';
    case 'error':
      return isMine && hasPendingRetry ? 'retry' : 'start';
    case 'disconnected':
      return 'start';
  }
}
