import { matchesWobbaSearchQuery } from '@/sync/personas/threadViews';
import type { WobbaRecord, WobbaThread } from '@/sync/personas/wobbaRecords';
import type { WobbaStoreState } from '@/sync/personas/wobbaStore';
import { collectWobbaSearchablePaths } from '@/sync/personas/workspaces/workspaceTree';
import { rememberEach } from '@/utils/remember';

/**
 * Returns the personas whose name contains the query, or that have worked in a folder whose path does, also
 * in their threads. The query is in lower case.
 */
export function findWobbas(
  {
    wobbas,
    threadsByWobba,
    touchedWorkspacesByWobba,
  }: Pick<WobbaStoreState, 'wobbas' | 'threadsByWobba' | 'touchedWorkspacesByWobba'>,
  query: string,
): readonly WobbaRecord[] {
  if (!query) return wobbas;
  return wobbas.filter((wobba) => {
    const touchedWorkspaces = touchedWorkspacesByWobba.get(wobba.id);
    const paths = collectWobbaSearchablePaths({ wobba, touchedWorkspaces });
    return (
      matchesWobbaSearchQuery(wobba, query, undefined, paths) ||
      foldersOf(threadsByWobba.get(wobba.id) ?? NO_THREADS).includes(query)
    );
  });
}

const NO_THREADS: readonly WobbaThread[] = [];

// There may be thousands of threads, and this runs for every key that is typed.
const foldersOf = rememberEach((threads: readonly WobbaThread[]) =>
  collectWobbaSearchablePaths({ wobba: { isDefault: true }, threads })
    .join('\n')
    .toLowerCase(),
);
