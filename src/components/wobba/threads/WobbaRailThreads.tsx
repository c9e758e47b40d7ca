/** A conversation's threads grouped by folder, in the rail beside the conversation. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { touchSize } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useThreadStatusColor } from '@/components/ui/ThreadLineRow';
import { WOBBA_STATUS_LABEL } from '@/sync/personas/texts/dispatchLine';
import type { TouchedWorkspace, WobbaRecord, WobbaThread } from '@/sync/personas/wobbaRecords';
import { formatThreadScopedBadges, type WorkspaceGroup } from '@/sync/personas/workspaces/workspaceTree';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { toggled } from '@/utils/toggled';
import { OnceThreadsKnown } from '../ListFailure';
import { projectMenu } from './projectMenu';
import { FOLDER_MENU_WIDTH, MENU_BUTTON_WIDTH, RowWithMenu } from './RowWithMenu';
import { ThreadMenuRow, type ThreadOwner } from './ThreadMenuRow';
import { threadList, threadRowTitle } from './threadListModel';
import { WaitingThreads } from './WaitingThreads';

const DOT_SIZE = 7;

/**
 * `wobbaId` is left out because it is derived from `wobba` below. That way the id and the record
 * can't disagree.
 */
export type WobbaRailThreadsProps = Omit<ThreadOwner, 'wobbaId'> & {
  /** Null if the conversation belongs to no persona. */
  wobba: WobbaRecord | null;
  threads: readonly WobbaThread[];
  /** The folders that the machine reports. */
  touchedWorkspaces: readonly TouchedWorkspace[];
  /** The folders found in the conversation's messages. */
  messageTouches: readonly TouchedWorkspace[];
  sessionWorkdir?: string;
  homeDir?: string;
  onOpen: (threadId: string) => void;
};

/**
 * `threadList` sorts the threads and both kinds of touched folders into `groups` and `history`.
 * Only `groups` are drawn as rows. `history` supplies just the number and the waiting badge of the
 * button at the end, so older threads can show up only if `threadList` puts them into a group.
 */
export function WobbaRailThreads({
  wobba,
  threads,
  touchedWorkspaces,
  messageTouches,
  sessionWorkdir,
  homeDir,
  machineId,
  localMachineId,
  onOpen,
}: WobbaRailThreadsProps) {
  // Holds the `repoKey` of each folder that the user has closed. It starts empty, so folders are
  // open at first, and so is one that appears later. Replace the set instead of changing it, since
  // React ignores a state that is still the same object.
  const [collapsed, setCollapsed] = useState<ReadonlySet<string>>(new Set());
  // This is an input of `threadList` and not merely a switch for the button: pressing the button
  // computes the groups anew.
  const [showsHistory, setShowsHistory] = useState(false);
  // `history` must stay filled while `showsHistory` is true, because the button that collapses it
  // again is drawn only if `history.length` is above 0.
  const { groups, history } = threadList({
    threads,
    touchedWorkspaces,
    messageTouches,
    wobba,
    sessionWorkdir,
    homeDir,
    showsHistory,
  });
  // Goes down to the menus and to the renaming of threads. If `machineId` is missing,
  // `ThreadMenuRow` offers no renaming.
  const owner = { wobbaId: wobba?.id ?? '', machineId, localMachineId };

  // Both lists must be empty. With no groups but 3 threads in `history`, the note would hide the
  // button, which is the only way to reach those 3.
  if (groups.length === 0 && history.length === 0) {
    const none = <Text style={styles.note}>{t('i18nWobba.noThreads')}</Text>;
    // Only the list of a persona goes through `OnceThreadsKnown`. A conversation without a persona
    // shows the note directly.
    return wobba ? <OnceThreadsKnown {...owner}>{none}</OnceThreadsKnown> : none;
  }
  // The badge on the history button counts what waits among the hidden threads. It goes away when
  // the history is expanded, as rows show their own badges.
  return (
    <View style={styles.groups}>
      {groups.map((group) => (
        <RailRepoGroup
          key={group.repoKey}
          group={group}
          collapsed={collapsed.has(group.repoKey)}
          onToggle={() => setCollapsed(toggled(collapsed, group.repoKey))}
          owner={owner}
          onOpen={onOpen}
        />
      ))}
      {history.length > 0 && (
        <PlainPressable
          aria-expanded={showsHistory}
          feedback="fill"
          onPress={() => setShowsHistory(!showsHistory)}
          style={styles.history}
          testID="rail-thread-history"
        >
          <Text style={styles.note}>
            {`${t(showsHistory ? 'i18nWobba.collapseHistory' : 'i18nWobba.threadHistory')} · ${history.length}`}
          </Text>
          {!showsHistory && <WaitingThreads threads={history} />}
        </PlainPressable>
      )}
    </View>
  );
}

/**
 * A folder with its header, a line about the main conversation's own work there, and its threads.
 * The parent keeps the collapsed state, so this component only reports presses through `onToggle`.
 */
function RailRepoGroup({
  group,
  collapsed,
  onToggle,
  owner,
  onOpen,
}: {
  group: WorkspaceGroup;
  collapsed: boolean;
  onToggle: () => void;
  owner: ThreadOwner;
  onOpen: (threadId: string) => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  // The header's number, its menu and the rows all use `allThreads`. So archiving the project
  // concerns the same threads that the number counts, even while the folder is collapsed.
  const { repoKey, repoLabel, repoOpenPath, repoExists, isGeneralFallback, mainTouch, allThreads } = group;
  // The end of the header has three forms. For 5 threads it shows 5 while open, and 5 with the
  // waiting badge while collapsed, since the rows that carry the badges are then gone. Under the
  // pointer, an empty view takes the place of both, because the menu's button is positioned
  // absolutely and would cover them.
  return (
    <View style={styles.group} testID={`rail-repo-${repoKey}`}>
      <RowWithMenu buildMenu={() => projectMenu(group, allThreads, owner)} menuWidth={FOLDER_MENU_WIDTH}>
        {(hasButton) => (
          <PlainPressable aria-expanded={!collapsed} feedback="fill" onPress={onToggle} style={styles.header}>
            <Icon name={collapsed ? 'chevron-forward' : 'chevron-down'} size={14} color={textSecondary} />
            <Icon
              name={isGeneralFallback ? 'layers-outline' : 'folder-outline'}
              size={14}
              color={textSecondary}
            />
            <Text numberOfLines={1} style={[styles.repo, styles.grow]}>
              {repoLabel}
            </Text>
            {hasButton ? (
              <View style={styles.button} />
            ) : (
              <>
                {allThreads.length > 0 && <Text style={styles.note}>{allThreads.length}</Text>}
                {collapsed && <WaitingThreads threads={allThreads} />}
              </>
            )}
          </PlainPressable>
        )}
      </RowWithMenu>
      {!collapsed && mainTouch && (
        <View style={styles.touch}>
          <Icon name="sparkles-outline" size={14} color={textSecondary} />
          <Text numberOfLines={1} style={[styles.note, styles.grow]}>
            {mainTouchText(mainTouch)}
          </Text>
        </View>
      )}
      {!collapsed &&
        allThreads.map((thread) => (
          <RailThreadRow
            key={thread.threadId}
            thread={thread}
            owner={owner}
            repoOpenPath={repoOpenPath}
            repoExists={repoExists}
            onOpen={onOpen}
          />
        ))}
    </View>
  );
}

/**
 * Draws one thread inside `ThreadMenuRow`, which swaps everything but the dot for a text field
 * during a rename. The status text stays when the menu's button appears, and only the waiting
 * badge makes room for it.
 */
function RailThreadRow({
  thread,
  owner,
  repoOpenPath,
  repoExists,
  onOpen,
}: Pick<WorkspaceGroup, 'repoOpenPath' | 'repoExists'> & {
  thread: WobbaThread;
  owner: ThreadOwner;
  onOpen: (threadId: string) => void;
}) {
  const { threadId, status } = thread;
  const { machineBadge } = formatThreadScopedBadges(thread);
  const title = threadRowTitle(thread);
  // Built here because it is used twice: in the row, and as `leading` beside the name field. The
  // hook for its colour must also run in every render, and the function below isn't called during
  // a rename.
  const dot = <StatusDot color={useThreadStatusColor(status)} size={DOT_SIZE} />;
  return (
    <ThreadMenuRow
      thread={thread}
      label={title}
      owner={owner}
      repoOpenPath={repoOpenPath}
      repoExists={repoExists}
      leading={dot}
    >
      {(hasButton) => (
        <PlainPressable
          feedback="fill"
          onPress={() => onOpen(threadId)}
          style={styles.thread}
          testID={`rail-thread-${threadId}`}
        >
          {dot}
          <View style={styles.grow}>
            <Text numberOfLines={1} style={styles.title}>
              {title}
            </Text>
            {machineBadge && (
              <Text numberOfLines={1} style={styles.note}>
                {`🖥 ${machineBadge}`}
              </Text>
            )}
          </View>
          <Text style={styles.note}>{t(WOBBA_STATUS_LABEL[status])}</Text>
          {hasButton ? <View style={styles.button} /> : <WaitingThreads threads={[thread]} />}
        </PlainPressable>
      )}
    </ThreadMenuRow>
  );
}

/** This text is the same in every language. */
function mainTouchText({ lastFile }: NonNullable<WorkspaceGroup['mainTouch']>): string {
  // A `lastFile` of `a.ts` gives `主对话最近操作（a.ts）`. An empty name counts as none and gives the
  // second text.
  return lastFile ? `主对话最近操作（${lastFile}）` : '主对话直接操作';
}

/**
 * `button` must be as wide as the button that `RowWithMenu` lays over the row, or the text before
 * it would be covered. In `grow`, `minWidth: 0` lets a long name shrink and be cut off instead of
 * pushing the end of the row out. `group` hides its overflow so that the fill of a pressed row
 * stays within the rounded border.
 */
const styles = StyleSheet.create((theme) => ({
  groups: { gap: ui.space[2] },
  group: {
    overflow: 'hidden',
    padding: ui.space[1],
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: ui.radius.control,
    borderColor: theme.colors.divider,
  },
  header: {
    minHeight: touchSize(ui.control.compact),
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[1],
    borderRadius: ui.radius.control,
  },
  repo: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.text },
  touch: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[1],
    paddingBottom: ui.space[1],
  },
  thread: {
    minHeight: touchSize(ui.control.compact),
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    padding: ui.space[1],
    borderRadius: ui.radius.control,
  },
  grow: { flex: 1, minWidth: 0 },
  title: { ...ui.type.label, color: theme.colors.text },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  button: { width: MENU_BUTTON_WIDTH },
  history: {
    minHeight: touchSize(ui.space[6]),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[2],
    padding: ui.space[1],
    borderRadius: ui.radius.control,
  },
}));
