import { useState } from 'react';
import { reuseIfEqual, type TouchedWorkspace } from '@/sync/personas/wobbaRecords';
import { extractTouchedWorkspacesFromMessages } from '@/sync/personas/workspaces/touchedWorkspaces';
import { EMPTY_MESSAGES } from '@/sync/store/emptyRecords';
import { useStorage } from '@/sync/store/storage';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';

/**
 * The folders in which a conversation itself has worked. The list stays the same while it touches no further one, whatever
 * else is written in it.
 */
export function useMessageTouches(
  sessionId: string,
  baseDir: string | undefined,
  homeDir: string | undefined,
): readonly TouchedWorkspace[] {
  const [select] = useState(createTouchSelector);
  return useStorage(({ sessionMessages }) =>
    select(sessionMessages.get(sessionId)?.messages ?? EMPTY_MESSAGES, baseDir, homeDir),
  );
}

function createTouchSelector() {
  let inputs: readonly unknown[] = [];
  let touches: readonly TouchedWorkspace[] = [];
  return (messages: readonly DisplayMessage[], baseDir?: string, homeDir?: string) => {
    const given = [messages, baseDir, homeDir];
    if (given.some((input, index) => input !== inputs[index])) {
      inputs = given;
      touches = reuseIfEqual(touches, extractTouchedWorkspacesFromMessages(messages, baseDir, homeDir));
    }
    return touches;
  };
}
