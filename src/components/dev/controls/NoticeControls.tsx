import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ControlSection } from './ControlSection';

const retry = () => new Promise((resolve) => setTimeout(resolve, 1000));

export function NoticeControls() {
  return (
    <ControlSection title="In place of content">
      <CenteredNotice hint="Connecting…" />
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
