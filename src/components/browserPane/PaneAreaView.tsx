/** What the window itself draws where the native pane belongs: a live picture of a tab, or the pane's last one while it is frozen. */
import { useState, useSyncExternalStore } from 'react';
import { Image } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import {
  getPaneOcclusionSnapshot,
  subscribePaneOcclusionSnapshot,
} from '@/components/ui/occlusion/paneOcclusionHost';
import { useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { confirmedActiveTabId, confirmedTabs } from '@/sync/browserPane/paneTabs';
import { selectMainWebviewScreencastTab } from '@/sync/browserPane/screencastSelection';
import { MainWebviewScreencastCanvas } from './MainWebviewScreencastCanvas';

export function PaneAreaView({ sessionId }: { sessionId: string }) {
  const [attempt, setAttempt] = useState(0);
  const pane = useCefBrowserPaneStore(({ bySessionId }) => bySessionId.get(sessionId));
  const activeTabId = confirmedActiveTabId(pane);
  const isUnconfirmed = pane?.activeTabId !== undefined && activeTabId === undefined;
  const selection = isUnconfirmed
    ? null
    : selectMainWebviewScreencastTab(confirmedTabs(pane?.tabs), activeTabId);
  if (!selection) return <PaneOcclusionSnapshotView />;
  return (
    <MainWebviewScreencastCanvas
      // The picture of one tab must not stand under the address of another that is slow to show its own.
      key={`${selection.tabId} ${attempt}`}
      sessionId={sessionId}
      selection={selection}
      onRetry={() => setAttempt(attempt + 1)}
    />
  );
}

/** Hosts that give no picture, or another kind, leave the place empty. */
function PaneOcclusionSnapshotView() {
  const snapshot = useSyncExternalStore(subscribePaneOcclusionSnapshot, getPaneOcclusionSnapshot);
  if (typeof snapshot !== 'string' || !snapshot.startsWith('data:image/')) return null;
  return <Image source={{ uri: snapshot }} style={StyleSheet.absoluteFill} />;
}
