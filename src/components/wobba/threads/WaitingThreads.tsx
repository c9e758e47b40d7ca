import type { WobbaThread } from '@/sync/personas/wobbaRecords';
import { WaitingCount } from '../WobbaAvatar';

/** Counts the collapsed threads that wait for the user. */
export function WaitingThreads({ threads }: { threads: readonly WobbaThread[] }) {
  const count = threads.filter(({ status }) => status === 'waiting').length;
  return <WaitingCount badge={{ count, tone: 'active', ring: false }} />;
}
