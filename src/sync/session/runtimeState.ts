/** What a session is doing right now, read from its row and the end of its chat. */
import type { Session } from '../store/types';
import type { Submission } from '../submissions/submissions';
import type { ChatItem } from '../transcript/items/chatItems';
import { isRailStateToolMessage } from '../transcript/items/toolClasses';

export type SessionRuntimeState = {
  state: 'disconnected' | 'permission_required' | 'thinking' | 'compressing' | 'background' | 'waiting';
  /** The agent's own turn is running. */
  isBusy: boolean;
  /** Something is running, be it only in the background. */
  inProgress: boolean;
  backgroundRunCount: number;
};

export function selectSessionBackgroundRunCount(
  session: Partial<Pick<Session, 'backgroundRunCount'>> | null | undefined,
): number {
  const count = session?.backgroundRunCount;
  return typeof count === 'number' && Number.isFinite(count) && count > 0 ? Math.floor(count) : 0;
}

export function resolveSessionRuntimeState(
  session: Pick<Session, 'presence' | 'agentState' | 'thinking' | 'thinkingStatus' | 'backgroundRunCount'>,
): SessionRuntimeState {
  const backgroundRunCount = selectSessionBackgroundRunCount(session);
  const idle = { isBusy: false, inProgress: false, backgroundRunCount };
  if (session.presence !== 'online') return { ...idle, state: 'disconnected' };
  const hasOpenRequest = Object.keys(session.agentState?.requests ?? {}).length > 0;
  if (hasOpenRequest || session.thinkingStatus === 'requires_action') {
    return { ...idle, state: 'permission_required' };
  }
  if (session.thinking) {
    const state = session.thinkingStatus === 'compressing' ? 'compressing' : 'thinking';
    return { state, isBusy: true, inProgress: true, backgroundRunCount };
  }
  if (backgroundRunCount > 0) return { ...idle, state: 'background', inProgress: true };
  return { ...idle, state: 'waiting' };
}

/** Whether the end of a chat shows a tool at work. Plan updates there don't count either way. */
export function hasRunningTailChatItem(chatItems: readonly ChatItem[] | null | undefined): boolean {
  const tail = chatItems?.findLast((item) => item.kind !== 'tool-call' || !isRailStateToolMessage(item));
  switch (tail?.kind) {
    case 'tool-call':
      return tail.tool.state === 'running' && tail.tool.permission?.status !== 'pending';
    case 'tool-group':
      return (
        tail.steps.some(({ state }) => state === 'running') ||
        tail.messages.some((message) => message.kind === 'tool-call' && message.tool.state === 'running')
      );
    default:
      return false;
  }
}

/** Whether the user waits for output of which nothing on screen shows a sign yet. */
export function selectSessionAwaitingTailOutput(input: {
  session: Session | null | undefined;
  submissions: readonly Submission[];
  chatItems: readonly ChatItem[];
}): boolean {
  const { session, submissions, chatItems } = input;
  const isWorking = session ? resolveSessionRuntimeState(session).inProgress : false;
  const isSending = submissions.some(({ state }) => state === 'sending');
  return (isWorking || isSending) && !hasRunningTailChatItem(chatItems);
}
