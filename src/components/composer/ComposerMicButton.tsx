/** The microphone beside the send button, which shows the state of dictation. The owner decides what a press does. */
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { ComposerControlButton } from './ComposerControlButton';
import { useFinishingCancelUnlock } from './useFinishingCancelUnlock';
import { WOBBA_VOICE_LABEL, type WobbaVoicePhase } from './wobbaComposer';

const ICON: Record<WobbaVoicePhase, IconName> = {
  idle: 'mic-outline',
  connecting: 'stop',
  recording: 'stop',
  finishing: 'close',
  error: 'refresh',
};

export function ComposerMicButton({ phase, onPress }: { phase: WobbaVoicePhase; onPress: () => void }) {
  const canCancel = useFinishingCancelUnlock(phase === 'finishing');
  return (
    <ComposerControlButton
      accessibilityLabel={WOBBA_VOICE_LABEL[phase]}
      loading={phase === 'connecting' || (phase === 'finishing' && !canCancel)}
      onPress={onPress}
      testID="workbench-mic"
      tone={phase === 'idle' ? 'primary' : 'destructive'}
    >
      {(tint) => <Icon name={ICON[phase]} size={phase === 'idle' ? 24 : 18} color={tint} />}
    </ComposerControlButton>
  );
}
