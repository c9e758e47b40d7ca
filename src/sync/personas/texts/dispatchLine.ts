/** The line of a thread that a persona has started: which thread it is, what it says, and where the thread works. */
import { type TextKey, t } from '@/text';
import { asJsonObject, parseJson } from '@/utils/json';
import { inLedgerOrder } from '@/utils/ledgerOrder';
import { rememberEach } from '@/utils/remember';
import type { DisplayMessage, ToolCall } from '../../transcript/reducer/reducerTypes';
import type { WobbaThread, WobbaThreadStatus } from '../wobbaRecords';
import { formatThreadLocationLabel } from '../workspaces/locationLabels';
import { threadTitleFromText } from './threadTitle';

export const WOBBA_STATUS_LABEL = {
  running: 'i18nWobba.inProgress',
  waiting: 'i18nWobba.waiting',
  done: 'i18nWobba.completed',
  failed: 'i18nWobba.failed',
  stopped: 'i18nWobba.stopped',
} as const satisfies Record<WobbaThreadStatus, TextKey>;

/** A persona that completes one of these after a dispatch has done the work itself. */
const MUTATING_TOOLS: ReadonlySet<string> = new Set([
  'write',
  'edit',
  'multi_edit',
  'shell',
  'bash',
  'apply_patch',
  'generate_image',
]);

const ID_IN_PROSE = /session[_ ]?id["':\s]+([\da-f-]{8,})/i;
const NOT_ALLOWED = /刚才这一步没批准|Permission denied|permission request timed out/i;

export type DispatchLineState = {
  status: WobbaThreadStatus;
  /** Replaces the usual label of the status. */
  label?: string;
};

export function threadLineLabel(line: { title: string; status: WobbaThreadStatus; label?: string }): string {
  return t('i18nWobba.threadLine', {
    title: threadTitleFromText(line.title) || t('i18nWobba.unnamed'),
    status: line.label ?? t(WOBBA_STATUS_LABEL[line.status]),
  });
}

export function dispatchResultSessionId(result: unknown): string | null {
  const answer = answerOf(result);
  if (answer === undefined) return (typeof result === 'string' && ID_IN_PROSE.exec(result)?.[1]) || null;
  const { session_id, sessionId } = asJsonObject(answer);
  return wordsIn(session_id) ?? wordsIn(sessionId);
}

export function findDispatchedThread<Thread extends Pick<WobbaThread, 'threadId' | 'groupId'>>(
  result: unknown,
  threads: readonly Thread[],
): Thread | null {
  const threadId = dispatchResultSessionId(result);
  const { group_id: groupId } = asJsonObject(answerOf(result));
  return (
    threads.find((thread) => thread.threadId === threadId) ??
    threads.find((thread) => !!groupId && thread.groupId === groupId) ??
    null
  );
}

export function dispatchStartedNothing(result: unknown): boolean {
  const { started_tasks, queued_tasks } = asJsonObject(answerOf(result));
  return [started_tasks, queued_tasks].every((tasks) => (Array.isArray(tasks) ? tasks.length : tasks) === 0);
}

/** Whether the persona did the work itself, before the user's next message. */
export function dispatchHandledDirectly(
  dispatch: Pick<ToolCall, 'createdAt'>,
  messages: readonly DisplayMessage[],
): boolean {
  const next = turnsAndWorkOf(messages).find(({ createdAt }) => createdAt > dispatch.createdAt);
  return next?.kind === 'tool-call';
}

/** All lines of a conversation share one walk through its messages. */
const turnsAndWorkOf = rememberEach((messages: readonly DisplayMessage[]) =>
  messages
    .filter(
      (message) =>
        message.kind === 'user-text' ||
        (message.kind === 'tool-call' &&
          message.tool.state === 'completed' &&
          MUTATING_TOOLS.has(message.tool.name)),
    )
    .sort(inLedgerOrder),
);

export function dispatchLineState(
  tool: Pick<ToolCall, 'state' | 'permission' | 'result'>,
  thread: Pick<WobbaThread, 'status'> | null,
  { handledDirectly = false } = {},
): DispatchLineState {
  if (thread) return { status: thread.status };
  const permission = tool.permission?.status;
  if (permission === 'pending') return { status: 'waiting', label: t('i18nWobba.approvalPending') };
  if (
    permission === 'denied' ||
    permission === 'canceled' ||
    dispatchStartedNothing(tool.result) ||
    (tool.state === 'error' && typeof tool.result === 'string' && NOT_ALLOWED.test(tool.result))
  ) {
    return handledDirectly
      ? { status: 'done', label: t('i18nWobba.handledDirectly') }
      : { status: 'waiting', label: t('i18nWobba.notDispatched') };
  }
  return { status: tool.state === 'error' ? 'failed' : 'running' };
}

/** True when the conversation shows the thread's report instead. */
export function dispatchLineCollapsed(
  threadId: string | null | undefined,
  reportedIds: ReadonlySet<string>,
): boolean {
  return !!threadId && reportedIds.has(threadId);
}

/** The thread's own record takes precedence over the arguments of the call. */
export function extractDispatchLocation(
  input: unknown,
  thread?: Pick<WobbaThread, 'workdir' | 'machine'> | null,
  homeDir?: string | null,
): string | null {
  const call = asJsonObject(input);
  const tasks: unknown[] = Array.isArray(call.tasks) ? call.tasks : [];
  const requested = placeIn(call) ?? (tasks.length === 1 ? placeIn(asJsonObject(tasks[0])) : null);
  return formatThreadLocationLabel({
    workdir: thread?.workdir || requested?.workdir,
    machine: thread?.machine || requested?.machine,
    homeDir,
  });
}

function placeIn({ workdir, cwd, worktree, machine }: Record<string, unknown>) {
  const place = { workdir: wordsIn(workdir) ?? wordsIn(cwd), machine: wordsIn(machine) };
  return place.workdir || place.machine || wordsIn(worktree) ? place : null;
}

function wordsIn(value: unknown): string | null {
  return typeof value === 'string' ? value.trim() || null : null;
}

/** Tools answer with a record or with its JSON text. Undefined for a text that is no JSON. */
function answerOf(result: unknown): unknown {
  return typeof result === 'string' ? parseJson(result) : result;
}
