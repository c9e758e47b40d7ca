/**
 * The numbers of lines that are changed but not staged in the session's working tree. A press opens the changed files.
 */
import { router, usePathname } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { TOUCH_ABOVE } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { GitStatus } from '@/sync/projects/gitStatus';
import { useSessionProjectGitStatus } from '@/sync/store/projectHooks';
import { useSetting } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const TOUCH_MARGIN = 12;

export function GitFilesButton({ sessionId }: { sessionId: string }) {
  // A pane shows one conversation and can't open other screens.
  const isPane = usePathname().startsWith('/pane/');
  const isOffered = useSetting('experiments') && !isPane;
  if (!useHasMeaningfulGitStatus(sessionId) || !isOffered) return null;
  return (
    <PlainPressable
      aria-label={t('common.files')}
      hitSlop={TOUCH_MARGIN}
      onPress={() => router.push(`/session/${sessionId}/files`)}
      style={styles.button}
      testID="composer-git-files"
    >
      <GitStatusBadge sessionId={sessionId} />
    </PlainPressable>
  );
}

function GitStatusBadge({ sessionId }: { sessionId: string }) {
  const { button } = useUnistyles().theme.colors;
  const status = useLoadedGitStatus(sessionId);
  if (!status) return null;
  const { unstagedLinesAdded: added, unstagedLinesRemoved: removed } = status;
  return (
    <View style={styles.badge}>
      <Icon name="octicon-git-branch" size={16} color={button.secondary.tint} />
      {added > 0 && <Text style={styles.added}>+{added}</Text>}
      {removed > 0 && <Text style={styles.removed}>-{removed}</Text>}
    </View>
  );
}

/** A clean working tree counts, too. */
function useHasMeaningfulGitStatus(sessionId: string): boolean {
  return useLoadedGitStatus(sessionId) !== null;
}

function useLoadedGitStatus(sessionId: string): GitStatus | null {
  const status = useSessionProjectGitStatus(sessionId);
  return status && status.lastUpdatedAt > 0 ? status : null;
}

const styles = StyleSheet.create((theme) => ({
  button: TOUCH_ABOVE,
  badge: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  added: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.ink.gitAddedText },
  removed: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.ink.gitRemovedText },
}));
