/** What a press of the composer's microphone does, by the state of the dictation. */
import type { StorageState } from '@/sync/store/types';

export type MicAction = 'start' | 'stop' | 'retry' | 'cancelStop' | 'refuse';

type DictationState = {
  status: StorageState['realtimeStatus'];
  mode: StorageState['realtimeMode'];
  /** The conversation that dictation is bound to. */
  boundTo: string | null;
  hasPendingRetry: boolean;
  /** The running stop has taken long enough to be cancelled. */
  canCancelStop: boolean;
};

/** Null when the press does nothing. */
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
