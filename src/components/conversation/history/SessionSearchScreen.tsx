/** Searches the messages of one machine's conversations, and opens a conversation at a match. */
import { type Href, router, useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { OtherMachineName } from '@/components/machines/PageMachineName';
import { conversationOpened } from '@/components/navigation/runConversationNav';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { IconButton } from '@/components/ui/IconButton';
import { LoadedView } from '@/components/ui/LoadedView';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PageTitleBlock } from '@/components/ui/page/PageTitleBlock';
import { PageTopBar } from '@/components/ui/page/PageTopBar';
import { SearchField } from '@/components/ui/SearchField';
import { VirtualList } from '@/components/ui/VirtualList';
import { usePageMachine } from '@/hooks/usePageMachine';
import { catchBack } from '@/platform/caughtBack';
import type { SessionSearchAnswer, SessionSearchHit, SessionSearchResult } from '@/sync/ops/sessionLists';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { SESSION_SEARCH_CAPABILITY } from '@/sync/socket/daemonCapabilities';
import { useDaemonCapabilityStatus, useIsMachineOnline } from '@/sync/store/machineHooks';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';
import { currentRoute } from '@/utils/currentRoute';
import { openAtMessage } from './openAtMessage';
import { forgetOpenedHit, noteOpenedHit, openedHitOf } from './openedHit';
import { ResultRow } from './SearchResult';
import { useSessionSearch } from './useSessionSearch';

/** After this time, the conversation has been opened and its address is final. */
const LEFT_AFTER_MS = 300;

/**
 * Two strings drive this screen. `query` is the text in the field and changes with each keystroke,
 * while `searched` is the trimmed query that `answer` belongs to and follows after a pause or a
 * submit. Whatever describes the results uses `searched`: the highlighted words, the empty notice,
 * the noted hit and the address. With `query` there, half-typed words would be shown against the
 * results of an earlier search.
 */
export function SessionSearchScreen() {
  // The URL may contain the parameter twice.
  const { q } = useLocalSearchParams<{ q?: string | string[] }>();
  const machineId = usePageMachine(undefined);
  // A missing or repeated parameter becomes an empty string, so the page then opens with an empty
  // field and no search.
  const initialQuery = typeof q === 'string' ? q : '';
  const { query, setQuery, isCapable, searched, answer, searchNow } = useSessionSearch(
    machineId,
    initialQuery,
  );
  // Read once, when the page mounts. Focusing the field or the hit clears the shared note, but
  // later renders still need the hit to mark its row and to choose the first row of the list.
  const [lastOpened] = useState(() => openedHitOf(initialQuery));
  // The results of another search begin at the top.
  const opened = lastOpened?.query === searched ? lastOpened : null;
  // Added to the footer's padding, so that the last result can be scrolled clear of the inset at
  // the bottom of the device.
  const { bottom } = useSafeAreaInsets();
  const noteOpening = useWayBackToResults();
  const navigation = useNavigation<{ setParams(params: { q: string }): void }>();
  // The browser's Back opens the page anew.
  const noteSearch = useEffectEvent(() => searched !== q && navigation.setParams({ q: searched }));
  // Runs when `searched` changes. `noteSearch` is an effect event, so it reads the current `q`
  // without making it a dependency, and it leaves the address alone if that already holds the
  // words. Clearing the field doesn't touch the address either, which keeps the last words
  // searched for.
  useEffect(() => {
    if (searched) noteSearch();
  }, [searched]);

  const resultList = ({ results, truncated }: SessionSearchAnswer) => (
    <VirtualList
      rows={results}
      keyOf={({ sessionId }) => sessionId}
      renderRow={(result) => (
        <ContentColumn>
          <ResultRow
            result={result}
            query={searched}
            openedId={result.sessionId === opened?.sessionId ? opened.messageId : null}
            onOpen={(found, hit) => {
              // Both notes come before the navigation, which may unmount this screen: the cleanup
              // in `useWayBackToResults` finds the query only if it has been set by then. A result
              // opened without a hit passes no message id, which also clears the note of an
              // earlier hit.
              noteOpening(searched);
              noteOpenedHit(searched, found.sessionId, hit?.messageId);
              openResult(found, hit, machineId, searched);
            }}
          />
        </ContentColumn>
      )}
      estimatedRowHeight={180}
      firstRow={Math.max(
        0,
        results.findIndex(({ sessionId }) => sessionId === opened?.sessionId),
      )}
      empty={<CenteredNotice icon="search" title={t('sessionSearch.empty', { query: searched })} />}
      footer={
        <View style={{ paddingBottom: bottom + ui.space[4] }}>
          {truncated && <CenteredNotice icon="time-outline" hint={t('sessionSearch.truncated')} />}
        </View>
      }
      testID="search-results"
    />
  );

  // The field takes the focus by itself only if no hit was noted. Its `onFocus` forgets the noted
  // hit, so focusing it on the way back would leave `focusOpenedHit` with nothing to do.
  return (
    <View style={styles.page} testID="session-search">
      <PageTopBar
        right={
          <IconButton
            icon="time-outline"
            label={t('sessionHistory.title')}
            onPress={() => router.push('/session/recent')}
            testID="open-session-history"
          />
        }
      />
      <ContentColumn style={styles.head}>
        <PageTitleBlock title={t('sessionSearch.title')} subtitle={t('sessionSearch.hint')} />
        <View style={styles.field}>
          <OtherMachineName machineId={machineId} />
          <SearchField
            value={query}
            onChangeText={setQuery}
            onSubmit={searchNow}
            onFocus={forgetOpenedHit}
            found={answer.data && countHits(answer.data.results)}
            placeholder={t('sessionSearch.placeholder')}
            loading={answer.loading}
            autoFocus={!lastOpened}
            autoCapitalize="none"
            autoCorrect={false}
            testID="session-search-field"
          />
        </View>
      </ContentColumn>
      {isCapable ? (
        <LoadedView load={answer} failureTitle={answer.error ? failureWords(answer.error) : undefined}>
          {resultList}
        </LoadedView>
      ) : (
        <NotSearched machineId={machineId} isWanted={!!query.trim()} />
      )}
    </View>
  );
}

/** A conversation may be found by its title alone. */
function countHits(results: readonly SessionSearchResult[]): number {
  // A result without hits still counts as one: hit counts of 0, 3 and 1 give 1 + 3 + 1 = 5.
  return results.reduce((count, { hitCount }) => count + Math.max(1, hitCount), 0);
}

/**
 * With a hit, the conversation opens at that message and the words go along. Without one there is
 * no message to jump to, so it opens in the ordinary way.
 */
function openResult(
  { sessionId }: SessionSearchResult,
  hit: SessionSearchHit | undefined,
  machineId: string | undefined,
  words: string,
): void {
  if (hit) openAtMessage(sessionId, hit.messageId, machineId, words);
  else openConversation(sessionId, { machineId });
}

/** An opened conversation replaces the results. Going back from it runs the search again. */
function useWayBackToResults(): (query: string) => void {
  // A ref, since the cleanup must see the value of the last press, and setting it needs no new
  // render.
  const opened = useRef<string | null>(null);
  // The effect does nothing on mount and returns a cleanup. With the empty dependency list, that
  // cleanup runs when the screen goes away, not between renders.
  useEffect(
    () => () => {
      // Null means that the screen was left without opening a result, for example through the
      // history button. "Back" is then not redirected.
      const q = opened.current;
      if (q !== null)
        setTimeout(() => leadBackTo({ pathname: '/session/search', params: { q } }), LEFT_AFTER_MS);
    },
    [],
  );
  return (query) => {
    opened.current = query;
  };
}

/** Makes "back" return to the results, until the user leaves the current conversation. */
function leadBackTo(results: Href): void {
  // Taken after the delay, so the route and the thread are those of the opened conversation and
  // not of the search page.
  const place = currentRoute();
  const { openThread } = useWobbaStore.getState();
  let isLeft = false;
  // The first conversation opened from here on ends the redirect for good. `isLeft` never turns
  // false again, so coming back to the same route doesn't revive it, and the subscription removes
  // itself.
  const stop = conversationOpened.subscribe(() => {
    isLeft = true;
    stop();
  });
  // The redirect holds while no other conversation has been opened and both the route and the open
  // thread are unchanged. The thread is compared separately, so a change of it ends the redirect
  // even if the route stays the same.
  catchBack(
    () => !isLeft && currentRoute() === place && useWobbaStore.getState().openThread === openThread,
    () => router.push(results),
  );
}

/** The notice about an unsupported version waits until the machine has reported its capabilities. */
function NotSearched({ machineId, isWanted }: { machineId: string | undefined; isWanted: boolean }) {
  // Drawn while `isCapable` is false, which alone doesn't tell a machine without the search from
  // one that hasn't reported yet. The status makes that distinction.
  const isUnknown = useDaemonCapabilityStatus(machineId, SESSION_SEARCH_CAPABILITY) === 'unknown';
  const isOnline = useIsMachineOnline(machineId);
  // This hook is called inside the condition but before the first return, so the order of hooks is
  // the same in each render. Until the data is ready, a missing machine id proves nothing, and no
  // notice is shown.
  if (!useIsDataReady()) return null;
  if (!machineId) {
    return (
      <CenteredNotice icon="desktop-outline" hint={t('settingsScheduledTasks.noMachineAvailable')}>
        {/* The home offers ways to get a computer. */}
        <Button
          variant="secondary"
          label={t('i18nSession.addMachine')}
          onPress={() => router.dismissTo('/')}
        />
      </CenteredNotice>
    );
  }
  // The order matters: a machine whose capabilities are known gets the notice about its version
  // even while it is offline, since connecting it wouldn't help.
  if (!isUnknown) return <CenteredNotice icon="search" hint={t('sessionSearch.unsupported')} />;
  if (!isOnline) return <CenteredNotice icon="cloud-offline-outline" hint={t('loadError.offline')} />;
  // The machine is online but hasn't reported yet. A placeholder appears only if there are words
  // waiting to be searched for; an empty field needs none.
  return isWanted ? <CenteredNotice /> : null;
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  head: { paddingBottom: ui.space[3] },
  field: { gap: ui.space[2] },
}));
