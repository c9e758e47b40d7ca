import { matchesWobbaSearchQuery } from '@/sync/personas/threadViews';
import type { WobbaRecord, WobbaThread } from '@/sync/personas/wobbaRecords';
import type { WobbaStoreState } from '@/sync/personas/wobbaStore';
import { collectWobbaSearchablePaths } from '@/sync/personas/workspaces/workspaceTree';
import { rememberEach, rememberLast } from '@/utils/remember';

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
  homeDir?: string,
): readonly WobbaRecord[] {
  if (!query) return wobbas;
  return wobbas.filter((wobba) => {
    const touchedWorkspaces = touchedWorkspacesByWobba.get(wobba.id);
    const paths = collectWobbaSearchablePaths({ wobba, touchedWorkspaces, homeDir });
    return (
      matchesWobbaSearchQuery(wobba, query, homeDir, paths) ||
      foldersOf(threadsByWobba.get(wobba.id) ?? NO_THREADS)(homeDir).includes(query)
    );
  });
}

const NO_THREADS: readonly WobbaThread[] = [];

// There may be thousands of threads, and this runs for every key that is typed.
const foldersOf = rememberEach((threads: readonly WobbaThread[]) =>
  rememberLast((homeDir: string | undefined) =>
    collectWobbaSearchablePaths({ wobba: { isDefault: true }, threads, homeDir })
      .join('\n')
      .toLowerCase(),
  ),
);
