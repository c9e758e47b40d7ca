/** The strip below a conversation's header: the caller's content, then notices about the conversation itself. */
import type { ReactNode } from 'react';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { hasBrowserPane } from '@/sync/browserPane/paneToggle';
import { WobbaBrowserDrivingHint } from '../header/BrowserPaneControls';
import { WorkspaceAggregationOnboardingBanner } from '../header/WorkspaceAggregationOnboardingBanner';
import type { ConversationPage } from './useConversationPage';

export function PageStatusStrip({
  page: { sessionId, wobba, details, isLocal },
  children,
}: {
  page: ConversationPage;
  children: ReactNode;
}) {
  const split = useIsTablet();
  const inspectWorkspaces = () =>
    details?.open({ section: 'progress', viewMode: 'workspaces' }, { dismissKeyboard: true });
  return (
    <>
      {children}
      {wobba && (
        <WorkspaceAggregationOnboardingBanner onInspectWorkspaces={details ? inspectWorkspaces : undefined} />
      )}
      <WobbaBrowserDrivingHint sessionId={sessionId} local={split && isLocal && hasBrowserPane()} />
    </>
  );
}
