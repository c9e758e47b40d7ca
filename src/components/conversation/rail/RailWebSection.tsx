/** The pages in the browser pane of a conversation. */
import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { confirmedActiveTabId } from '@/sync/browserPane/paneTabs';
import { t } from '@/text';
import { LinkList, LinkRow, Section } from './RailSection';
import { browserTabDetail, browserTabTitle, railWebRows } from './railTabs';

export function RailWebSection({ sessionId, wobbaSurface }: { sessionId: string; wobbaSurface: boolean }) {
  const { status } = useUnistyles().theme.colors;
  const pane = useCefBrowserPaneStore(({ bySessionId }) => bySessionId.get(sessionId));
  const [isExpanded, setExpanded] = useState(true);
  const rows = railWebRows(pane?.tabs, wobbaSurface);
  const activeTabId = confirmedActiveTabId(pane);
  if (rows.length === 0) return null;
  return (
    <Section
      title={t('sessionRail.web')}
      icon="globe-outline"
      trailing={rows.length}
      expanded={isExpanded}
      onToggle={() => setExpanded(!isExpanded)}
      testID="session-rail-web-section"
    >
      <LinkList>
        {rows.map((tab) => {
          const isActive = tab.tabId === activeTabId;
          return (
            <LinkRow
              key={tab.tabId}
              icon={isActive ? 'radio-button-on' : 'globe-outline'}
              iconColor={isActive ? status.connecting : undefined}
              title={browserTabTitle(tab)}
              detail={browserTabDetail(tab)}
              endIcon="open-outline"
              active={isActive}
              // Opening fails if the tab has been closed meanwhile, which also removes it from this list.
              onPress={() => void openTab(sessionId, tab.tabId).catch(() => {})}
              testID={`session-rail-web-row-${tab.tabId}`}
            />
          );
        })}
      </LinkList>
    </Section>
  );
}

async function openTab(sessionId: string, tabId: string): Promise<void> {
  const { openCefBrowserPaneSessionTab } = await import('@/sync/browserPane/paneTabActions');
  await openCefBrowserPaneSessionTab(sessionId, tabId);
}
