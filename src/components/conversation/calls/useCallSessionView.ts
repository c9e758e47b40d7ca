import { type CallSessionView, callSessionView } from '@/sync/personas/texts/callTexts';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { UNNAMED_WOBBA } from '@/sync/personas/wobbaRecords';
import { useSessionTimeline } from '@/sync/store/transcriptHooks';
import type { Session } from '@/sync/store/types';

/** The record of a voice call and the persona that was called. Null if the conversation isn't one of a call. */
export function useCallSessionView(
  { id, metadata }: Session,
  hasMessages: boolean,
): { view: CallSessionView; wobbaName: string } | null {
  const mainThreadId = metadata?.liveCallOf?.trim() ?? '';
  const wobba = useWobbaForMainThread(mainThreadId);
  // A call without messages of its own may have its record in the persona's main conversation, which then has to load.
  const isRecordElsewhere = !hasMessages && !metadata?.liveCallRecord;
  const { messages } = useSessionTimeline(isRecordElsewhere ? mainThreadId : '');
  const view = callSessionView(metadata, id, hasMessages ? 1 : 0, messages);
  return view && { view, wobbaName: wobba?.name.trim() || UNNAMED_WOBBA };
}
