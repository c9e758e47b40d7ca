import { useShallow } from 'zustand/react/shallow';
import { EMPTY_ARTIFACT_CALLS } from '@/sync/store/emptyRecords';
import { useStorage } from '@/sync/store/storage';
import type { SessionArtifact, SessionMessages } from '@/sync/store/types';
import type { ArtifactCalls } from '@/sync/transcript/records/recordReaders';
import type { AgentTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { rememberEach } from '@/utils/remember';
import { outputFileOwners, wobbaMessageFiles } from './wobbaMessageFiles';

const NO_FILES: readonly string[] = [];

/** Returns the paths of a finished reply's output files. The caller renders again only when this list changes. */
export function useReplyFiles(sessionId: string, reply: AgentTextMessage): readonly string[] {
  return useStorage(
    useShallow((state) => {
      const artifacts = state.sessionArtifacts.get(sessionId);
      const transcript = state.sessionMessages.get(sessionId);
      if (reply.isInterim || !artifacts?.length || !transcript) return NO_FILES;
      const calls = state.sessionArtifactCalls.get(sessionId) ?? EMPTY_ARTIFACT_CALLS;
      return filesOfReplies(transcript.messages)(transcript.taskLifecycle)(artifacts)(calls)(reply);
    }),
  );
}

/** The transcript is processed once for all its rows, until one of these four inputs changes. */
export const filesOfReplies = rememberEach((messages: SessionMessages['messages']) =>
  rememberEach((taskLifecycle: SessionMessages['taskLifecycle']) =>
    rememberEach((artifacts: readonly SessionArtifact[]) =>
      rememberEach((calls: ArtifactCalls) => {
        const turnStarts = [...taskLifecycle.values()].flatMap(({ taskType, startedAt }) =>
          !taskType && typeof startedAt === 'number' ? startedAt : [],
        );
        const owners = outputFileOwners(artifacts, messages, calls, turnStarts);
        return rememberEach(({ id, realID, text }: AgentTextMessage) =>
          wobbaMessageFiles(realID ?? id, text, owners),
        );
      }),
    ),
  ),
);
