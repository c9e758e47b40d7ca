import { memo } from 'react';
import { NoMachineOnboarding } from '@/components/machines/readiness/NoMachineOnboarding';
import { VoiceAssistantStatusBar } from '@/components/voice/VoiceAssistantStatusBar';
import { WobbaSidebar } from '@/components/wobba/WobbaSidebar';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { NoConversationFrame } from './NoConversationFrame';
import { PendingMachine } from './PendingHome';

/** What fills the sidebar; and, in the home's place, the way to a machine that offers personas. */
export const MainView = memo(function MainView({ variant }: { variant: 'sidebar' | 'phone' }) {
  return variant === 'sidebar' ? <SidebarContent /> : <PhoneContent />;
});

function PhoneContent() {
  // Beside a sidebar, the bar stands there.
  const split = useIsTablet();
  return (
    <NoConversationFrame>
      {!split && <VoiceAssistantStatusBar />}
      <NoMachineOnboarding />
    </NoConversationFrame>
  );
}

function SidebarContent() {
  const mode = useWobbaHomeMode();
  switch (mode) {
    case 'pending':
      return <PendingMachine />;
    case 'wobba':
      return <WobbaSidebar />;
    case 'legacy':
      return <NoMachineOnboarding />;
  }
}
