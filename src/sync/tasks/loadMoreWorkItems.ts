/** Loads what comes after the head of a persona's work items. */

import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { machineWobbaWorkItemsPage } from '../ops/wobbas';
import {
  EMPTY_PAGES,
  LOCAL_CURSOR,
  legacyHistoryPage,
  pageViews,
  type WorkItemPages,
  withDoneRows,
  withHistoryRows,
} from './workItemPages';
import {
  headDoneCount,
  parseWobbaWorkItemsPage,
  WORK_ITEMS_DONE_PAGE,
  WORK_ITEMS_HISTORY_PAGE,
  type WorkItemsSection,
} from './workItemRecords';
import { useWorkItemsStore, type WorkItemsEntry, workItemsKey } from './workItemsStore';
import { fetchWobbaWorkItems } from './workItemsWatcher';

type LoadedEntry = Extract<WorkItemsEntry, { state: 'ok' }>;
type Change = (pages: WorkItemPages) => WorkItemPages;
type Ids = { machineId: string; wobbaId: string };

/** Never fails: the section shows what went wrong, and the next call starts again at the head. */
export async function loadMoreWorkItems(
  machineId: string,
  wobbaId: string,
  section: WorkItemsSection,
): Promise<void> {
  const key = workItemsKey(machineId, wobbaId);
  const { entries, pages: allPages, changePages } = useWorkItemsStore.getState();
  const entry = entries.get(key);
  const pages = allPages.get(key) ?? EMPTY_PAGES;
  if (!entry?.data) return;
  const { loading, hasMore } = pageViews(entry.data, pages)[section];
  if (loading || !hasMore) return;

  changePages(key, (current) => ({
    ...current,
    [section]: { ...current[section], loading: true, failed: false },
  }));
  const failed = { started: false, nextCursor: null, loading: false, failed: true };
  try {
    changePages(key, await nextPage(section, { machineId, wobbaId }, entry, pages));
  } catch (error) {
    frontendLog(`Work items: the next "${section}" page failed: ${errorText(error)}`, 'warn');
    changePages(key, (current) => ({ ...current, [section]: { ...current[section], ...failed } }));
  }
}

async function nextPage(
  section: WorkItemsSection,
  ids: Ids,
  entry: LoadedEntry,
  pages: WorkItemPages,
): Promise<Change> {
  if (entry.paging) return pageOfMachine(section, ids, entry, pages);
  if (section === 'done') return largerHead(ids, entry, pages);
  const { started, nextCursor } = pages.history;
  const rest = entry.legacy ?? { history: [] };
  const page = legacyHistoryPage(rest, started ? nextCursor : null, WORK_ITEMS_HISTORY_PAGE);
  return (current) => ({ ...current, history: withHistoryRows(current.history, page.rows, page.nextCursor) });
}

async function pageOfMachine(
  section: WorkItemsSection,
  { machineId, wobbaId }: Ids,
  { data }: LoadedEntry,
  pages: WorkItemPages,
): Promise<Change> {
  const { started, nextCursor } = pages[section];
  const first = section === 'done' ? data.doneNextCursor : null;
  const answer = await machineWobbaWorkItemsPage(machineId, {
    wobbaId,
    section,
    cursor: started ? nextCursor : first,
    limit: section === 'done' ? WORK_ITEMS_DONE_PAGE : WORK_ITEMS_HISTORY_PAGE,
  });
  const page = parseWobbaWorkItemsPage(answer);
  if (page?.section !== section) throw new Error('unusable page');
  return section === 'done'
    ? (current) => ({ ...current, done: withDoneRows(current.done, page.items, page.nextCursor) })
    : (current) => ({ ...current, history: withHistoryRows(current.history, page.threads, page.nextCursor) });
}

/** An older machine has no pages, so this requests a head with one page more. */
async function largerHead(
  { machineId, wobbaId }: Ids,
  { data }: LoadedEntry,
  pages: WorkItemPages,
): Promise<Change> {
  const wanted = headDoneCount(data) + pages.done.rows.length + WORK_ITEMS_DONE_PAGE;
  const larger = await fetchWobbaWorkItems(machineId, wobbaId, false, wanted);
  if (!larger) throw new Error('unusable head');
  const completed = larger.data.items.filter(({ todoStatus }) => todoStatus === 'completed');
  const knownIds = new Set(data.items.map(({ todoId }) => todoId));
  const rows = completed.filter(({ todoId }) => !knownIds.has(todoId));
  const nextCursor = completed.length < wanted ? null : LOCAL_CURSOR;
  return (latest) => ({ ...latest, done: withDoneRows(latest.done, rows, nextCursor) });
}
