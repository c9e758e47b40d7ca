import { useScreenInFront } from '@/hooks/useScreenActive';
import { useRealtimeMode, useRealtimeSessionId, useRealtimeStatus } from '@/sync/store/settingsHooks';
import { dictationSendBlocked, wobbaVoicePhase } from './wobbaComposer';

/** The state of dictation, as it concerns the composer of this conversation. */
export function useComposerVoice(sessionId: string | undefined, wobbaIm: boolean) {
  const boundTo = useRealtimeSessionId();
  const status = useRealtimeStatus();
  const mode = useRealtimeMode();
  const isInFront = useScreenInFront();
  const mine = !!sessionId && boundTo === sessionId;
  const phase = wobbaVoicePhase({ mine, status, mode });
  const runsElsewhere = !mine && boundTo !== null && (status === 'connecting' || status === 'connected');
  return {
    phase,
    /** The user can neither type nor send. */
    isBlocked: dictationSendBlocked({ mine, status }),
    isInFront,
    /** The compact chat shows a failure of its own dictation at the button. */
    showsStatusBar: runsElsewhere || (phase === 'error' && !wobbaIm),
  };
}
