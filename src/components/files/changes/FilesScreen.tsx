/** The files of the folder in which a conversation works: what git sees as changed there, and a search among all. */
import { useLocalSearchParams } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MissingSessionState } from '@/components/navigation/missing/MissingSessionState';
import { useMissingSessionResolver } from '@/components/navigation/missing/useMissingSessionResolver';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { SearchField } from '@/components/ui/SearchField';
import { Text } from '@/components/ui/Text';
import { useReturn } from '@/hooks/useReturn';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { type GitStatusFiles, getGitStatusFiles } from '@/sync/git/gitStatusFiles';
import { useSession } from '@/sync/store/sessionHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { FileRows } from './FileRows';
import { changesRows, searchRows } from './filesRows';
import { useFileSearch } from './useFileSearch';

export function FilesScreen() {
  const { id: sessionId } = useLocalSearchParams<{ id: string }>();
  const session = useSession(sessionId);
  const { view, retry } = useMissingSessionResolver(sessionId, session);
  if (!session) return <MissingSessionState view={view} onRetry={retry} />;
  return <SessionFiles sessionId={sessionId} />;
}

function SessionFiles({ sessionId }: { sessionId: string }) {
  const {
    data: changes,
    error,
    reload,
  } = useKeyedLoad(sessionId, () => getGitStatusFiles(sessionId), { deadlineMs: null });
  useReturn(reload);
  const [query, setQuery] = useState('');
  const isClean = !!changes && changes.totalStaged + changes.totalUnstaged === 0;
  const { found, isSearching } = useFileSearch(sessionId, query, !!changes && (query !== '' || isClean));

  const content = (): ReactNode => {
    if (changes === undefined) {
      return error ? <LoadErrorState error={error} onRetry={reload} /> : <CenteredNotice />;
    }
    if (!changes) {
      return (
        <CenteredNotice icon="octicon-git-branch" title={t('files.notRepo')} hint={t('files.notUnderGit')} />
      );
    }
    if (query === '' && !isClean) return <FileRows sessionId={sessionId} rows={changesRows(changes)} />;
    if (!found) return <CenteredNotice hint={t('files.searching')} />;
    if (found.results.length > 0) {
      // With a key of its own, each search begins at the top.
      return (
        <FileRows key={found.query} sessionId={sessionId} rows={searchRows(found.results, found.query)} />
      );
    }
    return found.query ? (
      <CenteredNotice
        icon="octicon-search"
        title={t('files.noFilesFound')}
        hint={t('files.tryDifferentTerm')}
      />
    ) : (
      <CenteredNotice icon="octicon-file-directory" title={t('files.noFilesInProject')} />
    );
  };

  return (
    <View style={styles.page} testID="screen-session-files">
      <ContentColumn style={styles.header} testID="region-header">
        <SearchField
          value={query}
          onChangeText={setQuery}
          found={isSearching ? undefined : found?.results.length}
          placeholder={t('files.searchPlaceholder')}
          loading={isSearching}
          autoCapitalize="none"
          autoCorrect={false}
          testID="files-search"
        />
        {changes && <BranchLine changes={changes} />}
        {changes !== undefined && error && <LoadErrorState variant="banner" error={error} onRetry={reload} />}
      </ContentColumn>
      <View style={styles.list} testID="region-list">
        {content()}
      </View>
    </View>
  );
}

function BranchLine({ changes: { branch, totalStaged, totalUnstaged } }: { changes: GitStatusFiles }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <View style={styles.summary}>
      <View style={styles.branch}>
        <Icon name="octicon-git-branch" size={16} color={textSecondary} />
        <Text numberOfLines={1} style={styles.branchName}>
          {branch ?? t('files.detachedHead')}
        </Text>
      </View>
      <Text style={styles.counts}>
        {t('files.summary', { staged: totalStaged, unstaged: totalUnstaged })}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  header: { gap: ui.space[2], paddingVertical: ui.space[3] },
  summary: { gap: ui.space[1], paddingHorizontal: ui.space[2] },
  branch: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  branchName: { ...ui.type.label, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  counts: { ...ui.type.secondary, color: theme.colors.textSecondary },
  list: { flex: 1, minHeight: 0 },
}));
