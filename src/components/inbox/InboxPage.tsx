/** What reaches a machine's agents from outside: its connectors, and the conversations in which they are mounted. */
import { Redirect, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { NoMachinePage } from '@/components/machines/readiness/NoMachinePage';
import { useMachineOnboardingState } from '@/components/machines/readiness/useMachineOnboardingState';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { ScrollingTabs } from '@/components/ui/SegmentedTabs';
import { pushRouteDetail, type RouteDetail, useRouteDetail } from '@/hooks/useRouteDetail';
import { t } from '@/text';
import { ConnectorsHub } from './hub/ConnectorsHub';
import { InboxRooms } from './rooms/InboxRooms';
import { createPersonaCatchUp } from './rooms/personaCatchUp';
import { InboxSourcesManager } from './sources/InboxSourcesManager';

const PATH = '/inbox';
const DETAIL_PARAM = 'connector';

/** The sources have no tab to press: only links lead there. */
type Tab = 'hub' | 'sources' | 'rooms';

export function InboxPage() {
  const { tab } = useLocalSearchParams();
  const detail = useRouteDetail(DETAIL_PARAM);
  return (
    <Inbox opensOn={tab === 'sources' || (tab === 'rooms' && !detail.id) ? tab : 'hub'} detail={detail} />
  );
}

/** The inbox as a tab of the phone's home. */
export function InboxTab() {
  return <Inbox opensOn="hub" detail={{ id: null, close: () => {} }} />;
}

export function InboxSourcesRedirect() {
  return <Redirect href="/inbox?tab=sources" />;
}

function Inbox({ opensOn, detail }: { opensOn: Tab; detail: Omit<RouteDetail, 'open'> }) {
  const [tab, setTab] = useState(opensOn);
  const [catchUpPersonas] = useState(createPersonaCatchUp);
  const ofTab: RouteDetail = {
    ...detail,
    // On a page of their own: an entry of the phone's home would be a second home.
    open: (id) => pushRouteDetail(PATH, DETAIL_PARAM, id, tab === 'sources' ? { tab } : {}),
  };
  // Whatever the page lists could be connected to nothing.
  if (useMachineOnboardingState() === 'needs-machine') return <NoMachinePage testID="screen-inbox" />;
  return (
    <View style={styles.page} testID="screen-inbox">
      {!detail.id && (
        <PageTopBar
          left={
            <ScrollingTabs
              items={[
                { key: 'hub', label: t('connectors.tabConnectors') },
                { key: 'rooms', label: t('connectors.tabMounted') },
              ]}
              active={tab === 'rooms' ? 'rooms' : 'hub'}
              onChange={setTab}
              testIdPrefix="inbox-tab"
            />
          }
        />
      )}
      {tab === 'hub' && <ConnectorsHub detail={ofTab} title={t('connectors.title')} />}
      {tab === 'sources' && <InboxSourcesManager detail={ofTab} title={t('inbox.sourcesTitle')} />}
      {tab === 'rooms' && (
        <InboxRooms
          title={t('tabs.inbox')}
          onFindConnectors={() => setTab('hub')}
          catchUpPersonas={catchUpPersonas}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
}));
