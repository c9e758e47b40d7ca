/** The panel of the sidebar: the personas of the persona machine, and the threads of the current one. */
import { router } from 'expo-router';
import { useDeferredValue, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useShallow } from 'zustand/react/shallow';
import { useDecisionDockSync } from '@/attention/useCardSync';
import { TopFade } from '@/components/chat/scroll/TopFade';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { MenuRow } from '@/components/ui/popover/MenuRow';
import { popoverListStyles } from '@/components/ui/popover/popoverListStyles';
import { SearchField } from '@/components/ui/SearchField';
import { Text } from '@/components/ui/Text';
import { WobbaUpdateNotice } from '@/components/updates/WobbaUpdateNotice';
import { PANEL_TOP_INSET } from '@/components/wobba/desktop/desktopMetrics';
import { useWobbaDesktopSidebarCollapsed } from '@/components/wobba/desktop/desktopShellState';
import { findWobbas } from '@/components/wobba/desktop/findWobbas';
import { WobbasFailure } from '@/components/wobba/ListFailure';
import { RailRow, RailSectionTitle } from '@/components/wobba/RailRow';
import { showNewWobbaDialog } from '@/components/wobba/showNewWobbaDialog';
import { useShownWobbaAndThread } from '@/components/wobba/shownWobba';
import { DesktopThreadList } from '@/components/wobba/threads/DesktopThreadList';
import { useFreshWobbas } from '@/components/wobba/useFreshWobbas';
import { WobbaRow } from '@/components/wobba/WobbaRow';
import { useDocumentVisible } from '@/hooks/useScreenActive';
import { dragRegionProps } from '@/platform/desktopWindow';
import { useMachineSupportsSessionSearch } from '@/sync/personas/useMachineSupportsSessionSearch';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { wobbaById } from '@/sync/personas/wobbaLookup';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { NewConversationButton } from '../home/NewConversationButton';

const MORE_MENU_WIDTH = 200;
const FADE_HEIGHT = 18;

/**
 * One search text feeds everything here. Its lowercase form filters the personas and the threads
 * together, while the trimmed original is what the chat search gets. `DesktopThreadList` does the
 * scrolling, so the personas are handed to it as its header and move along with the threads.
 */
export function WobbaListPanel({ inDrawer }: { inDrawer: boolean }) {
  const machineId = useWobbaMachineId();
  useDecisionDockSync();
  useFreshWobbas(machineId, useDocumentVisible());
  const canSearchChats = useMachineSupportsSessionSearch(machineId);
  // Lives only as long as the panel. `WobbaDesktopSidebar` unmounts the panel when it is collapsed
  // or a settings page opens, and the text is gone afterwards.
  const [searchText, setSearchText] = useState('');
  // Typing ' Ann B ' gives 'Ann B' here and 'ann b' in `query`. Spaces alone give an empty string,
  // which hides the row for searching chats and leaves the field without a submit action.
  const wanted = searchText.trim();
  // Typing doesn't wait for long lists to render.
  const query = useDeferredValue(wanted.toLowerCase());
  const { wobbaId, threadId } = useShownWobbaAndThread();
  // Stands in when the page shows no thread. The list then receives this one as open, but not as
  // active, because `activeThreadId` is taken from the page alone.
  const openThreadId = useWobbaStore(({ openThread }) => openThread?.threadId ?? null);
  // Can be missing, for instance when no persona is shown. The heading for threads and its button
  // for a new conversation are then left out, while the list itself still renders with the
  // personas in its header.
  const wobba = useWobbaStore(({ wobbas }) => wobbaById(wobbas, wobbaId));
  const { groupped } = useUnistyles().theme.colors;

  // Runs from the row below the field and from submitting the field, both offered only if the
  // machine supports the search and the text isn't blank. Encoding keeps the query whole: 'a&b'
  // becomes 'a%26b', where a bare '&' would end the parameter after 'a'.
  const searchChats = () => {
    router.push(`/session/search?q=${encodeURIComponent(wanted)}`);
    // The page continues with the query. Left here, it would go on filtering the list.
    setSearchText('');
  };
  // Passed on only if there is a machine id. Without one, both the add button and the menu row
  // disappear, so the dialog isn't opened for an empty id.
  const createWobba = () => showNewWobbaDialog(machineId, openConversation);
  return (
    <View style={styles.panel} testID="wobba-sidebar">
      <View style={styles.header} {...dragRegionProps()}>
        <SearchField
          compact
          value={searchText}
          onChangeText={setSearchText}
          onSubmit={canSearchChats && wanted ? searchChats : undefined}
          placeholder={t('wobbaUi.search')}
          containerStyle={styles.search}
          testID="sidebar-search"
          {...dragRegionProps('none')}
        />
        <MoreMenu
          canSearchChats={canSearchChats}
          onCreateWobba={machineId ? createWobba : undefined}
          canCollapse={!inDrawer}
        />
      </View>
      {canSearchChats && wanted !== '' && (
        <View style={styles.searchChats}>
          <RailRow
            leading={<Icon name="chatbubble-outline" size={16} color={groupped.sectionTitle} />}
            label={t('sessionSearch.searchFor', { query: wanted })}
            trailing={<Text style={styles.hint}>↵</Text>}
            onPress={searchChats}
            testID="sidebar-search-chats"
          />
        </View>
      )}
      <View style={styles.lists}>
        <DesktopThreadList
          wobba={wobba}
          query={query}
          openThreadId={threadId ?? openThreadId}
          activeThreadId={threadId}
          onOpen={openConversation}
          header={
            <View style={styles.personas}>
              <WobbaUpdateNotice />
              <Personas
                machineId={machineId}
                shownId={wobbaId}
                query={query}
                activeId={threadId ? null : wobbaId}
                onCreate={machineId ? createWobba : undefined}
              />
              {wobba && (
                <RailSectionTitle title={t('wobbaUi.threads')}>
                  <NewConversationButton wobba={wobba} />
                </RailSectionTitle>
              )}
            </View>
          }
        />
        <TopFade height={FADE_HEIGHT} solid={groupped.background} solidHeight={0} />
      </View>
    </View>
  );
}

function Personas({
  machineId,
  shownId,
  query,
  activeId,
  onCreate,
}: {
  machineId: string;
  /**
   * Differs from `activeId` while a thread is open. `shownId` still names the persona, for the
   * failure notice, but `activeId` is null, so the highlight belongs to the thread and no persona
   * row has it.
   */
  shownId: string | null;
  query: string;
  activeId: string | null;
  onCreate: (() => void) | undefined;
}) {
  // Undefined if the machine isn't in the store or has no metadata. The search then runs without a
  // home directory.
  const homeDir = useStorage(({ machines }) => machines.get(machineId)?.metadata?.homeDir);
  // Compares the found records one by one. If the search builds a new array with the same records,
  // that doesn't count as a change, so unrelated updates of the store don't render the rows again.
  const found = useWobbaStore(useShallow((state) => findWobbas(state, query, homeDir)));
  return (
    <>
      <RailSectionTitle title={t('wobbaUi.mine')}>
        {onCreate && (
          <IconButton icon="add" size={18} label={t('wobbaUi.new')} onPress={onCreate} testID="new-wobba" />
        )}
      </RailSectionTitle>
      {found.map((wobba) => (
        <WobbaRow
          key={wobba.id}
          wobba={wobba}
          active={wobba.id === activeId}
          onPress={openWobba}
          longPressDeletes
        />
      ))}
      <WobbasFailure machineId={machineId} wobbaId={shownId} />
    </>
  );
}

/**
 * Needs nothing from the component, so it stands outside, and the rows get the same function on
 * every render.
 */
function openWobba({ id }: WobbaRecord): void {
  openConversation(id);
}

/**
 * Each row depends on one prop and is left out when that prop is false or undefined. The search
 * row opens the page without a query, unlike `searchChats` in the panel, which carries the typed
 * text along.
 */
function MoreMenu({
  canSearchChats,
  onCreateWobba,
  canCollapse,
}: {
  canSearchChats: boolean;
  onCreateWobba: (() => void) | undefined;
  /**
   * False in the drawer, where `WobbaDesktopSidebar` keeps the panel open whatever the collapsed
   * state says, so collapsing would have no visible effect there.
   */
  canCollapse: boolean;
}) {
  // Points to the view around the button, which serves as the popover's anchor and also carries
  // the background that marks the menu as open.
  const button = useRef<View>(null);
  const [open, setOpen] = useState(false);
  // Only the setter is needed, as this menu can be reached only while the panel is open. The way
  // back is the chat icon in `WobbaIconRail`, which toggles the same state.
  const [, setCollapsed] = useWobbaDesktopSidebarCollapsed();
  // Builds a press handler rather than running the action at once. `choose(onCreateWobba)` closes
  // the menu when pressed and then opens the dialog, so the popover isn't left standing over it.
  const choose = (action: () => void) => () => {
    setOpen(false);
    action();
  };
  return (
    <>
      <View ref={button} style={[styles.more, open && styles.moreOpen]} {...dragRegionProps('none')}>
        <IconButton
          icon="ellipsis-horizontal"
          size={18}
          label={t('wobbaUi.more')}
          onPress={() => setOpen(!open)}
          testID="sidebar-more"
        />
      </View>
      <FloatingPopover
        visible={open}
        anchorRef={button}
        onClose={() => setOpen(false)}
        width={MORE_MENU_WIDTH}
        placement="bottom-end"
        testID="sidebar-more-menu"
      >
        <View style={popoverListStyles.list}>
          {canSearchChats && (
            <MenuRow
              icon="search"
              label={t('sessionSearch.entry')}
              onPress={choose(() => router.push('/session/search'))}
              testID="open-session-search"
            />
          )}
          {onCreateWobba && (
            <MenuRow
              icon="add"
              label={t('wobbaUi.new')}
              onPress={choose(onCreateWobba)}
              testID="more-new-wobba"
            />
          )}
          {canCollapse && (
            <MenuRow
              icon="chevron-back"
              label={t('wobbaUi.collapseSidebar')}
              onPress={choose(() => setCollapsed(true))}
              testID="collapse-sidebar"
            />
          )}
        </View>
      </FloatingPopover>
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: { flex: 1 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    paddingTop: PANEL_TOP_INSET,
    paddingLeft: ui.space[3],
    paddingRight: ui.space[2],
    paddingBottom: ui.space[1],
  },
  search: { flex: 1, width: undefined },
  more: { borderRadius: ui.radius.control },
  moreOpen: { backgroundColor: theme.colors.surfaceSelected },
  searchChats: { paddingHorizontal: ui.space[2] },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  lists: { flex: 1 },
  personas: { gap: 1 },
}));
