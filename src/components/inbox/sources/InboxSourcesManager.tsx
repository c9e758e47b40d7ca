/** The sources through which messages reach the agents of one machine, and what else can be connected. */

import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { DetailPending } from '@/components/machines/DetailPending';
import { LoadedView } from '@/components/ui/LoadedView';
import { PageSearchBar } from '@/components/ui/page/PageTitleBlock';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { type RouteDetail, useCloseOnce } from '@/hooks/useRouteDetail';
import { defaultConnectorTab } from '@/sync/inbox/connectorLists';
import { findSources } from '@/sync/inbox/sourceEntries';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { InboxScroll } from '../InboxScroll';
import { useIsOtherMachine } from '../useIsOtherMachine';
import { AvailableSources } from './AvailableSources';
import { ConnectedSources } from './ConnectedSources';
import { SourceDetail } from './SourceDetail';
import type { Folding } from './SourceGroup';
import { type InboxSources, useInboxSources } from './useInboxSources';

export type InboxSourcesManagerProps = {
  machineId: string | undefined;
  /** The source whose details replace the list. */
  detail: RouteDetail;
  title: string;
};

export function InboxSourcesManager({ machineId, detail, title }: InboxSourcesManagerProps) {
  const inbox = useInboxSources(machineId);
  const { load, sources } = inbox;

  const entry = sources.connected.find(({ sourceId }) => sourceId === detail.id);
  const isElsewhere = useIsOtherMachine(machineId, detail.id);
  const isChecked = !sources.declared.some(
    ({ sourceId, state }) => sourceId === detail.id && state === 'checking',
  );
  const isKnown = load.loadedOnce && isChecked;
  const closeDetail = useCloseOnce(detail, isElsewhere || (!entry && isKnown));

  if (entry && !isElsewhere) {
    return <SourceDetail key={entry.sourceId} inbox={inbox} entry={entry} onBack={closeDetail} />;
  }
  if (detail.id && machineId && !isKnown) {
    return (
      <DetailPending machineId={machineId} error={load.error} onRetry={load.reload} onBack={closeDetail} />
    );
  }
  return <SourceLists inbox={inbox} onOpen={detail.open} title={title} />;
}

function SourceLists({
  inbox,
  onOpen,
  title,
}: {
  inbox: InboxSources;
  onOpen: (sourceId: string) => void;
  title: string;
}) {
  const { machineId, load, sources } = inbox;
  const [query, setQuery] = useState('');
  const [chosenTab, setTab] = useState<'available' | 'connected'>();
  const [open, setOpen] = useState({ platforms: false, connected: false });

  const isSearching = query.trim() !== '';
  const found = findSources(sources, query);
  const availableCount = found.templates.length + found.declared.length + (found.hasCustom ? 1 : 0);
  const tab = chosenTab ?? defaultConnectorTab(sources.connected.length);
  const foldingOf = (group: keyof typeof open): Folding => ({
    // A search shows all that it finds.
    isOpen: isSearching || open[group],
    open: () => setOpen({ ...open, [group]: true }),
  });
  const lists = () => (
    <>
      <PageSearchBar
        value={query}
        onChangeText={setQuery}
        found={tab === 'available' ? availableCount : found.connected.length}
        placeholder={t('inbox.searchConnectors')}
        autoCapitalize="none"
        autoCorrect={false}
        testID="sources-search"
      />
      <View style={styles.tabs}>
        <SegmentedTabs
          items={[
            {
              key: 'available',
              label: t('inbox.tabAvailable'),
              count: isSearching ? availableCount : undefined,
            },
            { key: 'connected', label: t('inbox.tabConnected'), count: found.connected.length },
          ]}
          active={tab}
          onChange={setTab}
          equalWidth
          testIdPrefix="sources-tab"
        />
      </View>
      {tab === 'available' ? (
        <AvailableSources inbox={inbox} found={found} folding={foldingOf('platforms')} />
      ) : (
        <ConnectedSources
          inbox={inbox}
          entries={found.connected}
          isSearching={isSearching}
          folding={foldingOf('connected')}
          onOpen={onOpen}
          onFindMore={() => setTab('available')}
        />
      )}
    </>
  );
  return (
    <InboxScroll keyboard title={title} machineId={machineId} onRefresh={load.reload} testID="inbox-sources">
      {machineId ? <LoadedView load={load}>{lists}</LoadedView> : lists()}
    </InboxScroll>
  );
}

const styles = StyleSheet.create({ tabs: { marginTop: ui.space[3] } });
