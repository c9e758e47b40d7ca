/** A persona's thread in the sidebar. It renders again only when something about that thread has changed. */
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useThreadsBadge } from '@/components/decisions/useWobbaBadge';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useThreadStatusColor } from '@/components/ui/ThreadLineRow';
import { WOBBA_STATUS_LABEL } from '@/sync/personas/texts/dispatchLine';
import type { WobbaThread } from '@/sync/personas/wobbaRecords';
import { formatThreadScopedBadges, type WorkspaceGroup } from '@/sync/personas/workspaces/workspaceTree';
import { useSetting } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { formatTimeOrDay } from '@/text/formatMoment';
import { ui } from '@/theme/sizeTokens';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { RailRow } from '../RailRow';
import { WaitingCount } from '../WobbaAvatar';
import { MENU_BUTTON_WIDTH } from './RowWithMenu';
import { ThreadMenuRow, type ThreadOwner } from './ThreadMenuRow';
import { threadRowTitle } from './threadListModel';

const DOT_SIZE = 7;

export type DesktopThreadRowProps = Pick<WorkspaceGroup, 'repoOpenPath' | 'repoExists'> & {
  thread: WobbaThread;
  owner: ThreadOwner;
  active: boolean;
  /** Pass the same function to every row and in every render, or all rows render again. */
  onOpen: (threadId: string) => void;
};

// Each load returns the threads as new records, so they are compared by value.
export const DesktopThreadRow = memo(function DesktopThreadRow({
  thread,
  owner,
  repoOpenPath,
  repoExists,
  active,
  onOpen,
}: DesktopThreadRowProps) {
  const { threadId, status, createdAt } = thread;
  const title = threadRowTitle(thread);
  const { machineBadge } = formatThreadScopedBadges(thread);
  const badge = useThreadsBadge([thread]);
  const isDense = useSetting('compactActiveSessions');
  const dot = (
    <View style={styles.dot}>
      <StatusDot size={DOT_SIZE} color={useThreadStatusColor(status)} />
    </View>
  );
  return (
    <ThreadMenuRow
      thread={thread}
      label={title}
      owner={owner}
      repoOpenPath={repoOpenPath}
      repoExists={repoExists}
      leading={dot}
    >
      {(hasButton, openMenu) => (
        <RailRow
          leading={dot}
          label={title}
          hint={t(WOBBA_STATUS_LABEL[status])}
          subtitle={machineBadge ? `🖥 ${machineBadge}` : undefined}
          trailing={
            hasButton ? (
              <Text style={styles.date}>{createdAt ? formatTimeOrDay(createdAt) : ''}</Text>
            ) : (
              <WaitingCount badge={badge} />
            )
          }
          active={active}
          dense={isDense}
          onPress={() => onOpen(threadId)}
          onLongPress={openMenu}
          // Named after the conversation that the row opens, as in every row of the sidebar.
          testID={`sidebar-row-${threadId}`}
        />
      )}
    </ThreadMenuRow>
  );
}, plainDataEqual);

const styles = StyleSheet.create((theme) => ({
  // Aligns the dot with the folder's icon, and the title with the folder's name.
  dot: { width: 26, alignItems: 'flex-end', marginRight: -2 },
  date: { ...ui.type.caption, color: theme.colors.textSecondary, marginRight: MENU_BUTTON_WIDTH },
}));
