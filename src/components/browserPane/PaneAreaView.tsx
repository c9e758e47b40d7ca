/**
 * What the window itself shows in place of the native pane: the live picture of a tab, or the last picture of a frozen
 * pane.
 */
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
      // A new view for each tab, so that the picture of one never appears under the address of another that loads
      // slowly.
      key={`${selection.tabId} ${attempt}`}
      sessionId={sessionId}
      selection={selection}
      onRetry={() => setAttempt(attempt + 1)}
    />
  );
}

/** Shows nothing when the host provides no picture, or one in another format. */
function PaneOcclusionSnapshotView() {
  const snapshot = useSyncExternalStore(subscribePaneOcclusionSnapshot, getPaneOcclusionSnapshot);
  if (typeof snapshot !== 'string' || !snapshot.startsWith('data:image/')) return null;
  return <Image source={{ uri: snapshot }} style={StyleSheet.absoluteFill} />;
}
