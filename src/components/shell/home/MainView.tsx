import { memo } from 'react';
import { NoMachineOnboarding } from '@/components/machines/readiness/NoMachineOnboarding';
import { WobbaSidebar } from '@/components/wobba/WobbaSidebar';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { NoConversationFrame } from './NoConversationFrame';
import { PendingMachine } from './PendingHome';

/** What fills the sidebar; and, in the home's place, the way to a machine that offers personas. */
export const MainView = memo(function MainView({ variant }: { variant: 'sidebar' | 'phone' }) {
  if (variant === 'sidebar') return <SidebarContent />;
  return (
    <NoConversationFrame>
      <NoMachineOnboarding />
    </NoConversationFrame>
  );
});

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
