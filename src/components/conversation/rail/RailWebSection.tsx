/** The pages in the browser pane of a conversation. */
import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { confirmedActiveTabId, type PaneTabRow } from '@/sync/browserPane/paneTabs';
import { canShowBeside } from '@/sync/browserPane/paneToggle';
import { t } from '@/text';
import { isWebLink } from '@/utils/externalLinks';
import { openExternalUrl } from '@/utils/openExternalUrl';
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
              onPress={() => void openTab(sessionId, tab).catch(() => {})}
              testID={`session-rail-web-row-${tab.tabId}`}
            />
          );
        })}
      </LinkList>
    </Section>
  );
}

async function openTab(sessionId: string, { tabId, kind, url }: PaneTabRow): Promise<void> {
  // Without a pane here, the tab would only come to the front on the conversation's own computer.
  if (!canShowBeside(sessionId) && kind.type === 'web' && isWebLink(url)) await openExternalUrl(url);
  const { openCefBrowserPaneSessionTab } = await import('@/sync/browserPane/paneTabActions');
  await openCefBrowserPaneSessionTab(sessionId, tabId);
}
