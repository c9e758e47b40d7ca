/** A persona's call that starts a thread, as the thread's line. The thread's report takes its place. */
import { View } from 'react-native';
import { useShallow } from 'zustand/react/shallow';
import { useOpenWobbaThread } from '@/components/navigation/conversationRelations';
import { ThreadLineRow } from '@/components/ui/ThreadLineRow';
import {
  dispatchHandledDirectly,
  dispatchLineCollapsed,
  dispatchLineState,
  dispatchResultSessionId,
  dispatchStartedNothing,
  extractDispatchLocation,
  findDispatchedThread,
} from '@/sync/personas/texts/dispatchLine';
import { reportedThreadIds } from '@/sync/personas/texts/threadReports';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { EMPTY_MESSAGES } from '@/sync/store/emptyRecords';
import { useSessionHomeDir } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { rememberEach } from '@/utils/remember';
import { dispatchLineTitle } from './views/planReading';

const spaced = { marginBottom: ui.space[4] };

/** All lines of a conversation share one walk through its messages. */
const reportedIn = rememberEach(reportedThreadIds);

export function WobbaDispatchLine({
  wobbaId,
  tool,
  sessionId,
}: {
  wobbaId: string;
  tool: ToolCall;
  sessionId?: string;
}) {
  const openThread = useOpenWobbaThread();
  const homeDir = useSessionHomeDir(sessionId ?? '');
  const thread = useDispatchedThread(wobbaId, tool.result);
  const threadId = thread?.threadId;
  // The persona's threads may still load, and don't contain archived ones.
  const startedId = threadId ?? dispatchResultSessionId(tool.result);
  const mayBeHandled = !thread && (tool.state === 'error' || dispatchStartedNothing(tool.result));
  // Selects only the results, so that a new message doesn't render lines whose results stay the same.
  const { isReported, handledDirectly } = useStorage(
    useShallow(({ sessionMessages }) => {
      const messages = sessionMessages.get(sessionId ?? '')?.messages ?? EMPTY_MESSAGES;
      return {
        isReported: dispatchLineCollapsed(startedId, reportedIn(messages)),
        handledDirectly: mayBeHandled && dispatchHandledDirectly(tool, messages),
      };
    }),
  );
  if (isReported) return null;

  const { status, label } = dispatchLineState(tool, thread, { handledDirectly });
  return (
    <View style={spaced}>
      <ThreadLineRow
        threadId={threadId ?? `pending-${tool.callId ?? 'x'}`}
        title={dispatchLineTitle(tool.input, thread?.title)}
        status={status}
        statusLabel={label}
        locationLabel={extractDispatchLocation(tool.input, thread, homeDir)}
        disabled={!threadId}
        onPress={() => threadId && openThread(wobbaId, threadId)}
      />
    </View>
  );
}

/** Selects only what the line shows, since a thread's other fields change more often. */
function useDispatchedThread(wobbaId: string, result: unknown) {
  return useWobbaStore(
    useShallow(({ threadsByWobba }) => {
      const thread = findDispatchedThread(result, threadsByWobba.get(wobbaId) ?? []);
      if (!thread) return null;
      const { threadId, title, status, workdir, machine } = thread;
      return { threadId, title, status, workdir, machine };
    }),
  );
}
