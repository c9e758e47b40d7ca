/** A persona's threads in the sidebar, grouped by folder, below the list's other content. */
import { memo, type ReactElement, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useThreadsBadge } from '@/components/decisions/useWobbaBadge';
import { touchSize } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { ScrolledRows } from '@/components/ui/ScrolledRows';
import { Text } from '@/components/ui/Text';
import { useFoundAnnouncement } from '@/components/ui/useFoundAnnouncement';
import { selectOrphanConversations } from '@/sync/personas/orphanConversations';
import { useWobbaMachineId, useWobbaThreads, useWobbaTouchedWorkspaces } from '@/sync/personas/useWobbas';
import type { WobbaRecord, WobbaThread } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import type { WorkspaceGroup } from '@/sync/personas/workspaces/workspaceTree';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { useSetting } from '@/sync/store/settingsHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { rememberLast } from '@/utils/remember';
import { toggled } from '@/utils/toggled';
import { findWobbas } from '../desktop/findWobbas';
import { ThreadsFailure } from '../ListFailure';
import { WaitingCount } from '../WobbaAvatar';
import { DesktopThreadRow } from './DesktopThreadRow';
import { projectMenu } from './projectMenu';
import { FOLDER_MENU_WIDTH, MENU_BUTTON_WIDTH, RowWithMenu } from './RowWithMenu';
import type { ThreadOwner } from './ThreadMenuRow';
import { activeThreads, findThreads, threadList } from './threadListModel';
import { useMessageTouches } from './useMessageTouches';
import { WaitingThreads } from './WaitingThreads';

/**
 * One shared array, so that the selector in useOrphanThreads returns the same reference each time.
 * A new array at each call would look like a change of the store.
 */
const NO_THREADS: readonly WobbaThread[] = [];
const DOUBLE_CLICK_MS = 300;

/** Folders, the persona's own work in them, and threads are all rows of one list. */
type Row =
  | { kind: 'folder'; key: string; group: WorkspaceGroup }
  | { kind: 'touch'; key: string; lastFile: string | null }
  | { kind: 'thread'; key: string; thread: WobbaThread; group: WorkspaceGroup };

/**
 * Draws one persona's threads in a single scrolled list. The persona's own threads and the orphans
 * are narrowed by the setting and the query, grouped into folders by threadList, and flattened by
 * rowsOf into the rows that renderRow draws. The folders, the history and the guard against double
 * clicks keep their state here, so the rows only report presses.
 */
export function DesktopThreadList({
  wobba,
  query = '',
  openThreadId,
  activeThreadId,
  header,
  onOpen,
}: {
  /** Null shows only the header. */
  wobba: WobbaRecord | null;
  /** A search query in lower case. */
  query?: string;
  /** This thread stays listed, even if another page is open. */
  openThreadId: string | null;
  /** The thread on screen. */
  activeThreadId: string | null;
  header: ReactElement;
  onOpen: (threadId: string) => void;
}) {
  // Holds the repoKey of each collapsed folder. A folder that is not in it is open, so one that
  // appears later starts expanded.
  const [collapsed, setCollapsed] = useState<ReadonlySet<string>>(new Set());
  // Opening a thread must not move it while all are shown, since its row would slip away from under the pointer.
  const [unfolded, setUnfolded] = useState<{ openThreadId: string | null } | null>(null);
  const hidesInactive = useSetting('hideInactiveSessions');
  const machineId = useWobbaMachineId();
  const localMachineId = useLocalMachineId();
  const homeDir = useStorage(({ machines }) => machines.get(machineId)?.metadata?.homeDir);
  // Hooks can't be skipped when there is no persona, so they run with an empty id then, and the
  // list gets no rows.
  const wobbaId = wobba?.id ?? '';
  const ownThreads = useWobbaThreads(machineId, wobbaId);
  // Tells a persona without threads from one whose threads have not been read yet. The note about
  // an empty list waits for this.
  const areThreadsKnown = useWobbaStore(({ threadsByWobba }) => threadsByWobba.has(wobbaId));
  const orphans = useOrphanThreads(machineId, wobba?.isDefault ?? false);
  const touchedWorkspaces = useWobbaTouchedWorkspaces(machineId, wobbaId);
  const messageTouches = useMessageTouches(wobba?.mainThreadId ?? '', wobba?.workdir, homeDir);

  const isSearch = query !== '';
  // Unfiltered on purpose: the footer uses its length to tell a persona without threads from one
  // whose threads are only hidden.
  const threads = [...ownThreads, ...orphans];
  // A search ignores the setting, so it finds inactive threads too. Otherwise the open thread is
  // passed along, to stay listed even when it is inactive.
  const listed = hidesInactive && !isSearch ? activeThreads(threads, openThreadId) : threads;
  const found = findThreads(listed, query, homeDir);
  const foundWobbas = useWobbaStore((state) => findWobbas(state, query, homeDir).length);
  const areThreadsMissing = wobba !== null && !areThreadsKnown;
  // Personas that match the query count as well: 2 of them and 3 threads make 5. While this
  // persona's threads have not loaded, no number is given, since it would leave them out.
  useFoundAnnouncement(query, areThreadsMissing ? undefined : foundWobbas + (wobba ? found.length : 0));
  // While the history is unfolded, the id noted at that moment is used: unfolded with t1 open, the
  // list still gets t1 after t2 is opened. The id is wrapped in an object because it may be null
  // itself. A bare null would be taken for a folded history, and the current id would be used
  // instead.
  const { groups, history } = threadList({
    threads: found,
    touchedWorkspaces,
    messageTouches,
    wobba,
    homeDir,
    showsHistory: unfolded !== null,
    openThreadId: isSearch ? null : (unfolded ?? { openThreadId }).openThreadId,
    isSearch,
  });
  // A search shows every folder open, or matches could stay hidden in a collapsed one. The
  // collapsed set itself is kept and applies again once the query is cleared.
  const rows = rowsOf(groups, isSearch ? new Set() : collapsed);
  const owner: ThreadOwner = { wobbaId, machineId, localMachineId };

  // Negative infinity lets the first click through at any time, because the difference is then
  // infinite. A ref is enough, as no row shows this value.
  const openedAt = useRef(Number.NEGATIVE_INFINITY);
  const open = (threadId: string) => {
    // Opening a thread may move the rows, and the second click of a double click would open another one.
    if (performance.now() - openedAt.current < DOUBLE_CLICK_MS) return;
    // Only a click that opens something sets the time, so ignored clicks don't prolong the pause.
    // After a click at 1000 ms, one at 1200 is dropped and one at 1300 opens its thread.
    openedAt.current = performance.now();
    onOpen(threadId);
  };

  // The note in the footer needs loaded threads and no groups. Outside a search there must also be
  // no threads at all, so it doesn't claim that there are none when they are inactive or in the
  // history.
  return (
    <ScrolledRows
      contentContainerStyle={LIST_PADDING}
      style={styles.list}
      rows={wobba ? rows : []}
      header={header}
      footer={
        <>
          {wobba && <ThreadsFailure machineId={machineId} wobbaId={wobbaId} />}
          {areThreadsKnown && groups.length === 0 && (isSearch || threads.length === 0) && (
            <Text style={styles.note}>
              {t(isSearch ? 'i18nWobba.noMatchingThreads' : 'i18nWobba.noThreads')}
            </Text>
          )}
          {history.length > 0 && (
            <HistoryRow
              threads={history}
              isShown={unfolded !== null}
              onToggle={() => setUnfolded(unfolded ? null : { openThreadId })}
            />
          )}
        </>
      }
      renderRow={(item) => {
        switch (item.kind) {
          // The row's key is the folder's repoKey, which is also what the collapsed set holds. If
          // the two differed, toggling would have no effect.
          case 'folder':
            return (
              <FolderRow
                key={item.key}
                group={item.group}
                isCollapsed={!isSearch && collapsed.has(item.key)}
                owner={owner}
                onToggle={() => setCollapsed(toggled(collapsed, item.key))}
              />
            );
          case 'touch':
            return <TouchRow key={item.key} lastFile={item.lastFile} />;
          // The highlight follows activeThreadId, the thread on screen. The open thread only has
          // to stay listed and may not be on screen. The folder's path comes from the group that
          // rowsOf put into the row.
          case 'thread':
            return (
              <DesktopThreadRow
                key={item.key}
                thread={item.thread}
                owner={owner}
                repoOpenPath={item.group.repoOpenPath}
                repoExists={item.group.repoExists}
                active={item.thread.threadId === activeThreadId}
                onOpen={open}
              />
            );
        }
      }}
    />
  );
}

/** Returns the chats that belong to no persona. They are listed with the threads of the default one. */
function useOrphanThreads(machineId: string, isWanted: boolean): readonly WobbaThread[] {
  // Both values are read through hooks, so that a change in either redraws the list and selects
  // the orphans again, for example when a chat turns out to belong to a persona.
  const wobbas = useWobbaStore((state) => state.wobbas);
  const threadsByWobba = useWobbaStore((state) => state.threadsByWobba);
  // The initializer runs once, so each mounted list keeps its own remembered result. Wrapping the
  // function anew at each render would lose it, and the selection would be repeated.
  const [select] = useState(() => rememberLast(selectOrphanConversations));
  return useStorage(({ sessions }) =>
    isWanted ? select(machineId, sessions, wobbas, threadsByWobba) : NO_THREADS,
  );
}

/**
 * Puts each folder before its contents: first the persona's own work, if any, then the threads. A
 * folder with such work and two threads gives four rows, or one when it is collapsed. The suffix
 * with \0 keeps the key of the work's row apart from that of its folder.
 */
function rowsOf(groups: readonly WorkspaceGroup[], collapsed: ReadonlySet<string>): Row[] {
  return groups.flatMap((group): Row[] => {
    const { repoKey, mainTouch, allThreads } = group;
    const folder: Row = { kind: 'folder', key: repoKey, group };
    if (collapsed.has(repoKey)) return [folder];
    return [
      folder,
      ...(mainTouch
        ? [{ kind: 'touch' as const, key: `${repoKey}\0touch`, lastFile: mainTouch.lastFile }]
        : []),
      ...allThreads.map((thread) => ({ kind: 'thread' as const, key: thread.threadId, thread, group })),
    ];
  });
}

/**
 * Shows the folder's name and toggles it; a long press opens its menu. If the row has a menu
 * button, an empty view of that button's width replaces the counts.
 */
function FolderRow({
  group,
  isCollapsed,
  owner,
  onToggle,
}: {
  group: WorkspaceGroup;
  isCollapsed: boolean;
  owner: ThreadOwner;
  onToggle: () => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { repoLabel, isGeneralFallback, allThreads } = group;
  // Computed for open folders too, since a hook must run at each render. It is shown and read out
  // only while the folder is collapsed.
  const waiting = useThreadsBadge(allThreads);
  return (
    <RowWithMenu buildMenu={() => projectMenu(group, allThreads, owner)} menuWidth={FOLDER_MENU_WIDTH}>
      {(hasButton, openMenu) => (
        <PlainPressable
          accessibilityLabel={
            isCollapsed && waiting.count > 0
              ? `${repoLabel}, ${t('i18nWobba.pendingCount', { count: waiting.count })}`
              : repoLabel
          }
          aria-expanded={!isCollapsed}
          feedback="select"
          onPress={onToggle}
          onLongPress={openMenu}
          style={styles.folder}
          testID={`thread-folder-${repoLabel}`}
        >
          <Icon name={isCollapsed ? 'chevron-forward' : 'chevron-down'} size={12} color={textSecondary} />
          <Icon
            name={isGeneralFallback ? 'layers-outline' : 'folder-outline'}
            size={14}
            color={textSecondary}
          />
          <Text numberOfLines={1} style={styles.folderName}>
            {repoLabel}
          </Text>
          {hasButton ? (
            <View style={styles.button} />
          ) : (
            <>
              {allThreads.length > 0 && <Text style={styles.count}>{allThreads.length}</Text>}
              {isCollapsed && <WaitingCount badge={waiting} />}
            </>
          )}
        </PlainPressable>
      )}
    </RowWithMenu>
  );
}

/**
 * Unfolds the history and folds it again. The list draws this row only when the history is not
 * empty, so threadList has to keep returning those threads while they are shown, or there would be
 * no way to fold them.
 */
function HistoryRow({
  threads,
  isShown,
  onToggle,
}: {
  threads: readonly WobbaThread[];
  isShown: boolean;
  onToggle: () => void;
}) {
  // What waits in the history is shown here only while it is folded.
  return (
    <PlainPressable
      aria-expanded={isShown}
      feedback="select"
      onPress={onToggle}
      style={styles.history}
      testID="thread-history"
    >
      <Text style={styles.historyLabel}>
        {`${t(isShown ? 'i18nWobba.collapseHistory' : 'i18nWobba.threadHistory')} · ${threads.length}`}
      </Text>
      {!isShown && <WaitingThreads threads={threads} />}
    </PlainPressable>
  );
}

/** This text is the same in every language. */
const TouchRow = memo(function TouchRow({ lastFile }: { lastFile: string | null }) {
  const { textSecondary } = useUnistyles().theme.colors;
  // A plain view: unlike folders and threads, this row can't be pressed.
  return (
    <View style={styles.touch}>
      <Icon name="sparkles-outline" size={12} color={textSecondary} />
      <Text numberOfLines={1} style={styles.touchText}>
        {lastFile ? `主对话最近操作 · ${lastFile}` : '主对话直接操作'}
      </Text>
    </View>
  );
}, plainDataEqual);

/**
 * Kept outside the component, so that every render passes the same object.
 */
const LIST_PADDING = { paddingHorizontal: ui.space[2], paddingBottom: ui.space[3], gap: 1 };

/**
 * A minWidth of 0 lets a flexible text become narrower than its content. A long folder or file
 * name is then cut off instead of pushing its neighbours out of the row.
 */
const styles = StyleSheet.create((theme) => ({
  list: { flex: 1 },
  folder: {
    minHeight: touchSize(ui.control.compact),
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
  folderName: {
    ...ui.type.caption,
    ...semiBoldText(),
    flex: 1,
    minWidth: 0,
    marginLeft: 2,
    color: theme.colors.textSecondary,
  },
  count: { ...ui.type.caption, color: theme.colors.textSecondary },
  button: { width: MENU_BUTTON_WIDTH },
  touch: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingLeft: 28,
    paddingRight: ui.space[2],
    paddingBottom: ui.space[1],
  },
  touchText: { ...ui.type.caption, flex: 1, minWidth: 0, color: theme.colors.textSecondary },
  note: { ...ui.type.label, padding: ui.space[2], color: theme.colors.textSecondary },
  history: {
    minHeight: touchSize(ui.control.compact),
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    marginTop: ui.space[1],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
  historyLabel: { ...ui.type.caption, flex: 1, color: theme.colors.textSecondary },
}));
