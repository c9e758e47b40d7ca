import { useThreadsBadge } from '@/components/decisions/useWobbaBadge';
import type { WobbaThread } from '@/sync/personas/wobbaRecords';
import { WaitingCount } from '../WobbaAvatar';

/** Counts what waits for the user in these threads. */
export function WaitingThreads({
  threads,
}: {
  threads: readonly Pick<WobbaThread, 'threadId' | 'aliasIds'>[];
}) {
  return <WaitingCount badge={useThreadsBadge(threads)} />;
}
