import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { FailureText, StatusText } from '@/components/ui/StatusText';
import { ControlRow, ControlSection } from './ControlSection';

const TONES = ['good', 'busy', 'warning', 'error', 'off'] as const;

const retry = () => new Promise((resolve) => setTimeout(resolve, 1000));

export function NoticeControls() {
  return (
    <ControlSection title="Notices">
      <CenteredNotice hint="Connecting…" />
      <ControlRow label="how something stands, and what went wrong">
        {TONES.map((tone) => (
          <StatusText key={tone} hasDot tone={tone} isPulsing={tone === 'busy'}>
            {tone}
          </StatusText>
        ))}
        <FailureText>The station does not answer.</FailureText>
      </ControlRow>
      <CenteredNotice
        icon="cloud-offline-outline"
        title="Out of reach"
        hint="It opens by itself once it is back."
      />
      <LoadErrorState error={new Error('Request timeout')} onRetry={retry} />
      <LoadErrorState error={new Error('Socket not connected')} onRetry={retry} variant="banner" />
    </ControlSection>
  );
}
