/*
 * Loads the activity of a persona's memory for one machine and working directory, and shows the
 * first few entries that aren't threads. Without such entries, or before any data is there, it
 * draws nothing, not even the title.
 */
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { fetchMemoryActivity } from '@/sync/personas/memory/memoryClient';
import type { MemoryActivityItem } from '@/sync/personas/memory/memoryRecords';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { t } from '@/text';
import { ActivityRow } from '../activity/ActivityRow';
import { DetailGroup } from '../detail/detailParts';

const SHOWN_MAX = 5;

export type MemoryNotesProps = {
  wobba: WobbaRecord;
  machineId: string;
  onOpen: (item: MemoryActivityItem) => void;
};

/** The latest notes in a persona's memory. */
export function MemoryNotes({ wobba: { workdir }, machineId, onOpen }: MemoryNotesProps) {
  const { data = [] } = useKeyedLoad(machineId && [machineId, workdir], () =>
    fetchMemoryActivity(machineId, workdir),
  );
  // Filtered before it is cut, so threads don't use up places: two threads followed by six notes
  // give five notes, while cutting first would leave three.
  const notes = data.filter(({ kind }) => kind !== 'thread').slice(0, SHOWN_MAX);
  if (notes.length === 0) return null;
  return (
    <DetailGroup title={t('i18nSession.wiMemoryNotes')}>
      {notes.map((note) => (
        <ActivityRow key={note.id} item={note} withDay onOpen={onOpen} />
      ))}
    </DetailGroup>
  );
}
