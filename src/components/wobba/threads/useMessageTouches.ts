import { useState } from 'react';
import type { TouchedWorkspace } from '@/sync/personas/wobbaRecords';
import { extractTouchedWorkspacesFromMessages } from '@/sync/personas/workspaces/touchedWorkspaces';
import { EMPTY_MESSAGES } from '@/sync/store/emptyRecords';
import { useStorage } from '@/sync/store/storage';
import { rememberLast } from '@/utils/remember';

/**
 * Returns the folders in which a conversation itself has worked. The list keeps its identity until there is a
 * new folder, even as messages arrive.
 */
export function useMessageTouches(
  sessionId: string,
  baseDir: string | undefined,
  homeDir: string | undefined,
): readonly TouchedWorkspace[] {
  const [select] = useState(() => rememberLast(extractTouchedWorkspacesFromMessages));
  return useStorage(({ sessionMessages }) =>
    select(sessionMessages.get(sessionId)?.messages ?? EMPTY_MESSAGES, baseDir, homeDir),
  );
}
