/** The lines that the session's working tree has changed and not yet staged. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import type { GitStatus } from '@/sync/projects/gitStatus';
import { useSessionProjectGitStatus } from '@/sync/store/projectHooks';
import { useSessionGitStatus } from '@/sync/store/transcriptHooks';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export function GitStatusBadge({ sessionId }: { sessionId: string }) {
  const { button } = useUnistyles().theme.colors;
  const status = useLoadedGitStatus(sessionId);
  if (!status) return null;
  const { unstagedLinesAdded: added, unstagedLinesRemoved: removed } = status;
  return (
    <View style={styles.badge}>
      <Icon name="git-branch" size={16} color={button.secondary.tint} />
      {added > 0 && <Text style={styles.added}>+{added}</Text>}
      {removed > 0 && <Text style={styles.removed}>-{removed}</Text>}
    </View>
  );
}

/** Also true of a clean working tree. */
export function useHasMeaningfulGitStatus(sessionId: string): boolean {
  return useLoadedGitStatus(sessionId) !== null;
}

function useLoadedGitStatus(sessionId: string): GitStatus | null {
  const ofProject = useSessionProjectGitStatus(sessionId);
  const ofSession = useSessionGitStatus(sessionId);
  const status = ofProject ?? ofSession;
  return status && status.lastUpdatedAt > 0 ? status : null;
}

const styles = StyleSheet.create((theme) => ({
  badge: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  added: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.gitAddedText },
  removed: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.gitRemovedText },
}));
