/** Reads what agents plan and hand on: their lists of steps, the work of their sub-agents, and the names of threads. */
import { threadTitleFromText } from '@/sync/personas/texts/threadTitle';
import type { Metadata } from '@/sync/session/sessionMetadata';
import type { DisplayMessage, ToolCall, ToolState } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { knownTools, knownToolTitle } from '../knownTools';
import { inputOf, textIn } from '../toolRule';
import { toolInputSchemas, toolResultSchemas } from '../toolSchemas';

type OpenTodo = { content: string; status: string };

/** What is left to do. The list in the result is newer than the one in the input. */
export function readTodoCall({ input, result }: Pick<ToolCall, 'input' | 'result'>) {
  const planInput = toolInputSchemas.TodoWrite.safeParse(input).data;
  const answered = toolResultSchemas.TodoWrite.safeParse(result).data;
  const todos: readonly OpenTodo[] = answered?.newTodos ?? planInput?.todos ?? [];
  return {
    explanation: planInput?.explanation?.trim() || null,
    todos: todos.filter(({ status }) => status !== 'completed'),
  };
}

/** Every message of a side chain, with those of the chains inside it right after their call. */
export function* messagesInDepth(messages: readonly DisplayMessage[]): Generator<DisplayMessage> {
  for (const message of messages) {
    yield message;
    if (message.kind === 'tool-call') yield* messagesInDepth(message.children);
  }
}

/** The text of a message; null if it has none. */
export function spokenText(message: DisplayMessage): string | null {
  return message.kind === 'agent-text' || message.kind === 'user-text' ? message.text.trim() || null : null;
}

export type TaskEntry =
  | { kind: 'text'; id: string; text: string; isThinking: boolean }
  | { kind: 'tool'; id: string; title: string; state: ToolState };

const TASK_ENTRIES_SHOWN = 8;

/** The last things that a sub-agent did, and how many others there were. */
export function taskEntries(
  task: Pick<ToolCall, 'input'>,
  messages: readonly DisplayMessage[],
  metadata: Metadata | null,
): { shown: TaskEntry[]; hiddenCount: number } {
  const steps = [...messagesInDepth(messages)].filter(
    (message) => message.kind === 'tool-call' || spokenText(message),
  );
  const summary = textIn(inputOf(task).summary)?.trim();
  const stepsShown = steps.slice(summary ? 1 - TASK_ENTRIES_SHOWN : -TASK_ENTRIES_SHOWN);
  const shown = stepsShown.map((message) => taskEntry(message, metadata));
  if (summary) shown.push({ kind: 'text', id: 'task-summary', text: summary, isThinking: false });
  return { shown, hiddenCount: steps.length - stepsShown.length };
}

function taskEntry(message: DisplayMessage, metadata: Metadata | null): TaskEntry {
  if (message.kind === 'tool-call') {
    const { id, tool } = message;
    return { kind: 'tool', id, title: callTitle(tool, metadata), state: tool.state };
  }
  const isThinking = message.kind === 'agent-text' && message.isThinking === true;
  return { kind: 'text', id: message.id, text: spokenText(message) ?? '', isThinking };
}

function callTitle(tool: ToolCall, metadata: Metadata | null): string {
  const context = { tool, metadata };
  const describe = knownTools.get(tool.name)?.extractDescription;
  return describe ? describe(context) : knownToolTitle(context) || tool.name || 'unknown';
}

/** Threads are numbered until they have a name. */
const PLACEHOLDER_TITLE = /^\s*task(?:[-_]?\d+)?\s*$/i;
/** Agents write the context before this marker, and the task after it. */
const TASK_MARKER = '[你的任务]';

export function dispatchLineTitle(input: unknown, threadTitle: string | null | undefined): string {
  const { title, label, task } = inputOf({ input });
  const ownWords = textIn(task)?.split(TASK_MARKER).at(-1);
  const names = [title, PLACEHOLDER_TITLE.test(threadTitle ?? '') ? null : threadTitle, label, ownWords];
  return names.map((name) => threadTitleFromText(textIn(name))).find(Boolean) ?? t('i18nWobba.subtask');
}
