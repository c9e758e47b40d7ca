/**
 * The sources from which a machine's agents get messages: its connectors, and the conversations in which they are
 * mounted.
 */
import { Redirect, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { ScrollingTabs } from '@/components/ui/SegmentedTabs';
import { useMachineDetail } from '@/hooks/useMachineDetail';
import { usePageMachine } from '@/hooks/usePageMachine';
import { pushRouteDetail, type RouteDetail } from '@/hooks/useRouteDetail';
import { t } from '@/text';
import { ConnectorsHub } from './hub/ConnectorsHub';
import { InboxRooms } from './rooms/InboxRooms';
import { createPersonaCatchUp } from './rooms/personaCatchUp';
import { InboxSourcesManager } from './sources/InboxSourcesManager';

const PATH = '/inbox';
const DETAIL_PARAM = 'connector';

/** The sources have no tab of their own: only links lead there. */
type Tab = 'hub' | 'sources' | 'rooms';

export function InboxPage() {
  const { tab } = useLocalSearchParams();
  const { machineId, detail } = useMachineDetail(DETAIL_PARAM);
  return (
    <Inbox
      opensOn={tab === 'sources' || (tab === 'rooms' && !detail.id) ? tab : 'hub'}
      machineId={machineId}
      detail={detail}
    />
  );
}

/** The inbox as a tab of the phone's home, whose address names the machine of a conversation. */
export function InboxTab() {
  const machineId = usePageMachine(undefined);
  return <Inbox opensOn="hub" machineId={machineId} detail={{ id: null, close: () => {} }} />;
}

export function InboxSourcesRedirect() {
  return <Redirect href="/inbox?tab=sources" />;
}

function Inbox({
  opensOn,
  machineId,
  detail,
}: {
  opensOn: Tab;
  machineId: string | undefined;
  detail: Omit<RouteDetail, 'open'>;
}) {
  const [tab, setTab] = useState(opensOn);
  const [catchUpPersonas] = useState(createPersonaCatchUp);
  const ofTab: RouteDetail = {
    ...detail,
    // Details always open as a page: opened within the phone's home, they would put a second home on the stack.
    open: (id) =>
      pushRouteDetail(PATH, DETAIL_PARAM, id, { machineId, tab: tab === 'sources' ? tab : undefined }),
  };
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
      {tab === 'hub' && <ConnectorsHub machineId={machineId} detail={ofTab} title={t('connectors.title')} />}
      {tab === 'sources' && (
        <InboxSourcesManager machineId={machineId} detail={ofTab} title={t('inbox.sourcesTitle')} />
      )}
      {tab === 'rooms' && (
        <InboxRooms
          machineId={machineId}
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
