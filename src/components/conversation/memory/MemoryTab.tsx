/** The memory of a persona: a search, its latest notes, the changes that it suggests, and its pages by topic. */
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { SearchField } from '@/components/ui/SearchField';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { fetchPendingProposals } from '@/sync/personas/memory/memoryClient';
import type { MemoryActivityItem, MemoryTopic } from '@/sync/personas/memory/memoryRecords';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { CardColumn, DetailGroup } from '../detail/detailParts';
import { MemoryNotes } from './MemoryNotes';
import { MemorySearchResults } from './MemorySearchResults';
import { ProposalCard } from './ProposalCard';
import { TopicGroupSection } from './TopicGroupSection';
import { useMemorySearch } from './useMemorySearch';
import { useTopicPages } from './useTopicPages';

export type MemoryTabProps = {
  wobba: WobbaRecord;
  machineId: string;
  /**
   * Affects only the view without a search: active search results replace the notes either way.
   */
  showNotes: boolean;
  onOpenActivity: (item: MemoryActivityItem) => void;
  onOpenTopic: (topic: MemoryTopic) => void;
};

/**
 * Topics, search and proposals load independently for the same machine and directory. The topics
 * alone decide whether the page can be drawn. An active search replaces the notes, proposals and
 * topics, but the search field stays mounted above both views, so it keeps its focus when they
 * switch.
 */
export function MemoryTab({ wobba, machineId, showNotes, onOpenActivity, onOpenTopic }: MemoryTabProps) {
  const projectDir = wobba.workdir;
  // Further pages are loaded group by group, so `isLoadingMore` is asked for each group and one
  // busy group doesn't mark the others.
  const { topics, showMore, isLoadingMore } = useTopicPages(machineId, projectDir);
  const search = useMemorySearch(machineId, projectDir);
  // Each card gets `reload` as its `onDecided`, so the list is fetched again after a decision and
  // not edited here.
  const proposals = useKeyedLoad(machineId && [machineId, projectDir], () =>
    fetchPendingProposals(machineId, projectDir),
  );
  // While the proposals load, or if they can't be loaded, this is empty and their section is left
  // out. No error is shown for them, and the rest of the page is unaffected.
  const pending = proposals.data ?? [];

  // Waits for the first outcome of the topics, whether pages or an error. An error doesn't end the
  // render here, because the search, notes and proposals can still be used without the topics. The
  // hooks stand above this return, so they run in each render.
  if (!topics.data && !topics.error) return <CenteredNotice />;
  // `found` is the total of the search, which can be larger than the number of rows if the answer
  // was truncated. A topics error and topics loaded earlier can appear together, as each has its
  // own condition. The notice about no topics needs an answer with zero groups, so it doesn't
  // appear when there is merely no data. Proposal keys join scope and id, which keeps equal ids
  // from different scopes apart.
  return (
    <ScreenScroll keyboard contentContainerStyle={styles.page} testID="memory-tab">
      {search.capable && (
        <CardColumn style={styles.search}>
          <SearchField
            value={search.query}
            onChangeText={search.setQuery}
            found={search.answer.data?.total}
            placeholder={t('i18nWobba.searchMemory')}
            autoCorrect={false}
            autoCapitalize="none"
            returnKeyType="search"
            testID="memory-search"
          />
        </CardColumn>
      )}
      {search.active ? (
        <MemorySearchResults answer={search.answer} terms={search.terms} onOpen={onOpenTopic} />
      ) : (
        <>
          {showNotes && <MemoryNotes wobba={wobba} machineId={machineId} onOpen={onOpenActivity} />}
          {pending.length > 0 && (
            <DetailGroup title={t('i18nWobba.proposalsCount', { count: pending.length })}>
              {pending.map((proposal) => (
                <ProposalCard
                  key={`${proposal.scope}:${proposal.id}`}
                  proposal={proposal}
                  machineId={machineId}
                  projectDir={projectDir}
                  onDecided={proposals.reload}
                />
              ))}
            </DetailGroup>
          )}
          {topics.error && (
            <LoadErrorState
              error={topics.error}
              onRetry={topics.reload}
              retrying={topics.loading}
              humanMessage={t('i18nWobba.memoryTopicsUnavailable')}
            />
          )}
          {topics.data?.groups.length === 0 && (
            <CenteredNotice icon={null} hint={t('i18nWobba.noMemoryTopics')} />
          )}
          {topics.data?.groups.map((group) => (
            <TopicGroupSection
              key={group.group}
              group={group}
              loading={isLoadingMore(group.group)}
              onOpen={onOpenTopic}
              onMore={() => showMore(group)}
            />
          ))}
        </>
      )}
    </ScreenScroll>
  );
}

/**
 * The bottom padding belongs to the scrolled content, so it appears after the last group and takes
 * no height from the view itself.
 */
const styles = StyleSheet.create({
  page: { paddingBottom: ui.space[6] },
  search: { paddingTop: ui.space[4] },
});
