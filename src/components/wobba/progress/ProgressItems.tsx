/** A persona's tasks, grouped by what they need and filtered by project, and the work that belongs to no task. */
import { type Ref, useState } from 'react';
import type { View } from 'react-native';
import type { ProgressWorkspace, ProgressWorkspaces } from '@/sync/personas/workspaces/progressWorkspaces';
import { moreLabel } from '@/sync/tasks/taskTexts';
import type { WorkItemPageViews } from '@/sync/tasks/workItemPages';
import {
  ACTIVE_VISIBLE,
  type ProgressGroupId,
  type ProgressItem,
  type ProgressModel,
} from '@/sync/tasks/workItemProgress';
import {
  headDoneCount,
  type WobbaWorkItemsResponse,
  type WorkItemsSection,
} from '@/sync/tasks/workItemRecords';
import { t } from '@/text';
import { toggled } from '@/utils/toggled';
import { ProgressGroup, UnlinkedSection } from './ProgressGroup';
import { EmptyNote, type ItemFocus, MoreButton, type ProgressScope } from './progressPieces';
import { hasUnlinkedWork, progressSections } from './progressTabModel';
import { RepoFilter } from './RepoFilter';

type ProgressItemsProps = ProgressScope &
  ItemFocus &
  Pick<ProgressWorkspaces, 'itemRepoMap'> & {
    /** Attached to the item that the page was opened for. */
    targetRef: Ref<View>;
    model: ProgressModel;
    data: WobbaWorkItemsResponse;
    doneRows: readonly ProgressItem[];
    pages: WorkItemPageViews | undefined;
    onLoadMore: ((section: WorkItemsSection) => void) | undefined;
    repos: readonly ProgressWorkspace[];
    /** The chosen project; null for all. */
    repoKey: string | null;
    onRepoKey: (repoKey: string | null) => void;
    folding: GroupFolding;
  };

type GroupFolding = ReturnType<typeof useGroupFolding>;

/** Which groups are collapsed. The state is kept while the other view is open. */
export function useGroupFolding() {
  const [collapsed, setCollapsed] = useState<ReadonlySet<ProgressGroupId>>(new Set(['parked', 'done']));
  const [showsAllActive, setShowsAllActive] = useState(false);
  const [showsHistory, setShowsHistory] = useState(false);
  return {
    collapsed,
    toggleGroup: (id: ProgressGroupId) => setCollapsed(toggled(collapsed, id)),
    showsAllActive,
    toggleAllActive: () => setShowsAllActive(!showsAllActive),
    showsHistory,
    toggleHistory: () => setShowsHistory(!showsHistory),
  };
}

export function ProgressItems({
  model,
  data,
  doneRows,
  pages,
  onLoadMore,
  repos,
  repoKey,
  onRepoKey,
  itemRepoMap,
  folding,
  ...shared
}: ProgressItemsProps) {
  const { doneTotal } = data;
  const sections = progressSections({ model, doneTotal, doneRows, repoKey, itemRepoMap });
  const hasUnlinked = hasUnlinkedWork(model);
  const { showsAllActive, showsHistory } = folding;

  const moreOf = (id: ProgressGroupId, itemCount: number) => {
    const hidden = itemCount - ACTIVE_VISIBLE;
    if (id === 'active' && hidden > 0) {
      const label = showsAllActive
        ? t('i18nSession.progressShowLess')
        : t('i18nSession.progressMoreActive', { count: hidden });
      return <MoreButton label={label} onPress={folding.toggleAllActive} testID="progress-active-more" />;
    }
    if (id !== 'done' || !pages?.done.hasMore) return null;
    const count = Math.max(0, doneTotal - headDoneCount(data) - doneRows.length);
    return (
      <MoreButton
        label={moreLabel(count, pages.done)}
        loading={pages.done.loading}
        failed={pages.done.failed}
        onPress={() => onLoadMore?.('done')}
        testID="progress-done-more"
      />
    );
  };
  const toggleHistory = () => {
    folding.toggleHistory();
    const { rows = [], hasMore, loading } = pages?.history ?? {};
    if (!showsHistory && hasMore && rows.length === 0 && !loading) onLoadMore?.('history');
  };

  return (
    <>
      {repos.length >= 2 && <RepoFilter repos={repos} chosen={repoKey} onChoose={onRepoKey} />}
      {sections.length === 0 && !hasUnlinked && <EmptyNote text={t('i18nSession.progressEmpty')} />}
      {sections.map(({ id, count, items }) => {
        const isCapped = id === 'active' && !showsAllActive;
        return (
          <ProgressGroup
            key={id}
            {...shared}
            id={id}
            count={count}
            items={isCapped ? items.slice(0, ACTIVE_VISIBLE) : items}
            orphanCards={model.orphanCards}
            collapsed={folding.collapsed.has(id)}
            onToggle={() => folding.toggleGroup(id)}
            more={moreOf(id, items.length)}
          />
        );
      })}
      {hasUnlinked && (
        <UnlinkedSection
          {...shared}
          model={model}
          history={pages?.history}
          showsHistory={showsHistory}
          onToggleHistory={toggleHistory}
          onLoadMore={() => onLoadMore?.('history')}
        />
      )}
    </>
  );
}
