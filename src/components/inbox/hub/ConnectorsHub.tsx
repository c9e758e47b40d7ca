/** Lists everything to which the agents of one machine can be connected. */

import { memo, type RefObject, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { DetailPending } from '@/components/machines/DetailPending';
import { Button } from '@/components/ui/Button';
import { CatalogueList } from '@/components/ui/CatalogueGrid';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { PageSearchBar } from '@/components/ui/page/PageTitleBlock';
import { Section } from '@/components/ui/SectionHeading';
import { Text } from '@/components/ui/Text';
import { useNowOf } from '@/hooks/useNow';
import { type RouteDetail, useCloseOnce } from '@/hooks/useRouteDetail';
import { useLatest } from '@/loading/useLatest';
import type { ConnectorCategory, ConnectorEntry } from '@/sync/inbox/connectorEntries';
import { visibleCategories } from '@/sync/inbox/connectorSelections';
import { refreshConnectorsFast } from '@/sync/inbox/connectorsRefresh';
import { type HubGroup, hubGroups } from '@/sync/inbox/hubGroups';
import { instanceDetailModel } from '@/sync/inbox/instanceDetailModel';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { busyRow } from '../agentDraft';
import { InboxScroll } from '../InboxScroll';
import { askAgentToMount, resumeInstance } from '../instanceActions';
import { useIsOtherMachine } from '../useIsOtherMachine';
import { ConnectorRow, type ConnectorRowProps } from './ConnectorRow';
import { pressConnectorEntry } from './connectActions';
import { categoryLabel, connectorSubtitle, stateText } from './connectorTexts';
import { HubInstanceDetail } from './HubInstanceDetail';
import { type Hub, useConnectorsHub } from './useConnectorsHub';

const TIMES_REFRESH_MS = 30_000;

export type ConnectorsHubProps = {
  machineId: string | undefined;
  /** The source whose details replace the list. */
  detail: RouteDetail;
  title: string;
};

export function ConnectorsHub({ machineId, detail, title }: ConnectorsHubProps) {
  const hub = useConnectorsHub(machineId);
  const now = useNowOf(machineId, TIMES_REFRESH_MS, !!detail.id);
  const instance = detail.id ? instanceDetailModel(detail.id, hub.data, now) : undefined;

  const isElsewhere = useIsOtherMachine(machineId, detail.id);
  const closeDetail = useCloseOnce(detail, isElsewhere || (!instance && hub.data.loaded));

  if (instance && !isElsewhere) {
    return <HubInstanceDetail key={instance.sourceId} hub={hub} instance={instance} onBack={closeDetail} />;
  }
  if (detail.id && machineId && !hub.data.loaded) {
    return (
      <DetailPending
        machineId={machineId}
        error={hub.data.loadError}
        onRetry={() => refreshConnectorsFast(machineId, { force: true })}
        onBack={closeDetail}
      />
    );
  }
  return <Catalogue hub={hub} onOpen={detail.open} title={title} />;
}

function Catalogue({ hub, onOpen, title }: { hub: Hub; onOpen: (sourceId: string) => void; title: string }) {
  const { machineId, entries, data, grants } = hub;
  const screen = useLatest({ hub, onOpen });
  const [query, setQuery] = useState('');
  const [category, setCategory] = useState<ConnectorCategory | 'all'>('all');
  const [showsAll, setShowsAll] = useState(false);
  const groups = hubGroups(entries, { category, query, showsAll, categoryLabel });

  const refresh = async () => {
    if (machineId) await refreshConnectorsFast(machineId, { force: true });
  };

  const rows = (name: HubGroup, title: string) =>
    groups[name].length > 0 && (
      <Section title={title} style={styles.group} testID={`connectors-${name}`}>
        <CatalogueList>
          {groups[name].map((entry) => (
            <HubRow
              key={entry.id}
              screen={screen}
              entry={entry}
              subtitle={connectorSubtitle(entry, grants)}
              state={stateText(entry, grants)}
              busy={isBusy(hub, entry)}
            />
          ))}
        </CatalogueList>
        {groups.phoneNote === name && <Text style={styles.note}>{t('connectors.iphoneFooter')}</Text>}
      </Section>
    );

  const isWaiting = !!machineId && !data.loaded && (data.loadingFast || !data.loadError);
  const isEmpty = entries.length === 0 && !data.loaded;
  const foundCount = groups.recommended.length + groups.connected.length + groups.available.length;
  return (
    <InboxScroll keyboard title={title} machineId={machineId} onRefresh={refresh} testID="connectors-hub">
      {isEmpty && isWaiting ? (
        <CenteredNotice testID="connectors-waiting" />
      ) : isEmpty && data.loadError ? (
        <LoadErrorState error={data.loadError} onRetry={refresh} />
      ) : (
        <>
          <PageSearchBar
            value={query}
            onChangeText={setQuery}
            found={isWaiting ? undefined : foundCount}
            placeholder={t('connectors.searchPlaceholder')}
            autoCapitalize="none"
            autoCorrect={false}
            testID="connectors-search"
          />
          <View style={styles.pills}>
            {(['all', ...visibleCategories(entries)] as const).map((choice) => (
              <ChoicePill
                key={choice}
                label={choice === 'all' ? t('connectors.categoryAll') : categoryLabel(choice)}
                selected={choice === category}
                onPress={() => setCategory(choice)}
                testID={`connectors-category-${choice}`}
              />
            ))}
          </View>
          {/* The public directory is there before the machine's own connectors, which come above it. */}
          {isWaiting && <CenteredNotice testID="connectors-waiting" />}
          {data.loadError && !isWaiting && (
            <View style={styles.failure}>
              <LoadErrorState variant="banner" error={data.loadError} onRetry={refresh} />
            </View>
          )}
          {rows('recommended', t('connectors.recommended'))}
          {rows('connected', t('connectors.connectedHeader', { count: groups.connected.length }))}
          {rows('available', t('connectors.allAvailable'))}
          {groups.isCut && (
            <Button
              label={t('inbox.seeAll')}
              size="compact"
              variant="secondary"
              onPress={() => setShowsAll(true)}
              style={styles.seeAll}
              testID="connectors-see-all"
            />
          )}
          {foundCount === 0 && !isWaiting && (
            <CenteredNotice
              icon={null}
              title={query.trim() ? t('connectors.noMatch') : t('connectors.empty')}
              testID="connectors-none"
            />
          )}
        </>
      )}
    </InboxScroll>
  );
}

type HubRowProps = Pick<ConnectorRowProps, 'entry' | 'subtitle' | 'state' | 'busy'> & {
  screen: RefObject<{ hub: Hub; onOpen: (sourceId: string) => void }>;
};

/** Memoized, because there may be hundreds of rows and the hub renders at every poll and every key of a search. */
const HubRow = memo(function HubRow({ screen, ...row }: HubRowProps) {
  return (
    <ConnectorRow
      {...row}
      onPress={(entry) => pressConnectorEntry(screen.current.hub, entry, screen.current.onOpen)}
      onResume={(sourceId) => resumeInstance(screen.current.hub, sourceId)}
      onMount={(source) => askAgentToMount(screen.current.hub, source)}
    />
  );
}, plainDataEqual);

function isBusy({ changes, permissions }: Hub, { backing }: ConnectorEntry): boolean {
  switch (backing.kind) {
    case 'subscription':
      return permissions.isBusy(backing.vendor);
    case 'device':
      return permissions.isBusy(backing.capability);
    case 'inbox-instance':
      return (
        changes.isBusy(busyRow.instance(backing.sourceId)) || changes.isBusy(busyRow.mount(backing.sourceId))
      );
    default:
      return false;
  }
}

const styles = StyleSheet.create((theme) => ({
  failure: { marginTop: ui.space[4] },
  group: { marginTop: ui.space[4] },
  pills: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    columnGap: ui.space[2],
    rowGap: ui.space[3],
    marginTop: ui.space[3],
  },
  note: {
    ...ui.type.secondary,
    paddingHorizontal: ui.space[3],
    color: theme.colors.groupped.sectionTitle,
  },
  seeAll: { alignSelf: 'center', marginTop: ui.space[4] },
}));
