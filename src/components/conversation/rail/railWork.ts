/** What an agent is doing at the moment, as its conversation's rail tells it. */
import { isShellLikeTool } from '@/sync/transcript/items/toolTraits';
import type { DisplayMessage, LivePlan, ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { asJsonObject } from '@/utils/json';
import { rememberEach } from '@/utils/remember';
import { baselineCompletedCount } from '../plan/completedTodos';

/** A command that runs longer may be better off in the background. */
export const RAIL_SHELL_BACKGROUND_HINT_SECS = 60;
const COMMAND_MAX_CHARS = 80;

type RunningWork = {
  toolCount: number;
  /** The command that has run longest, and since when. */
  command?: string;
  startedAt?: number;
};

/** Remembered for each transcript: every change of the store asks for it. */
export const runningWork = rememberEach((messages: readonly DisplayMessage[]): RunningWork => {
  const work: RunningWork = { toolCount: 0 };
  for (const message of messages) {
    if (message.kind !== 'tool-call' || message.tool.state !== 'running') continue;
    work.toolCount += 1;
    const startedAt = message.tool.startedAt ?? message.tool.createdAt;
    if (!isShellLikeTool(message.tool) || !Number.isFinite(startedAt)) continue;
    if (work.startedAt !== undefined && startedAt >= work.startedAt) continue;
    work.startedAt = startedAt;
    work.command = commandSummary(message.tool);
  }
  return work;
});

export function railShellStatus(startedAt: number, now: number) {
  const seconds = Math.max(0, Math.floor((now - startedAt) / 1000));
  return { seconds, suggestBackground: seconds > RAIL_SHELL_BACKGROUND_HINT_SECS };
}

/** The first line, shortened. Some agents give a command as the list of its words. */
function commandSummary({ input }: ToolCall): string {
  const { command } = asJsonObject(input);
  const words = (Array.isArray(command) ? command : [command]).filter((part) => typeof part === 'string');
  const line =
    words
      .join(' ')
      .trim()
      .split(/[\r\n]/, 1)[0]
      ?.trim() ?? '';
  return line.length > COMMAND_MAX_CHARS ? `${line.slice(0, COMMAND_MAX_CHARS)}…` : line;
}

/** How much of a plan is done. Null while that can't be told: finished steps are counted that the plan no longer lists. */
export function todoCounts(plan: LivePlan | null | undefined): {
  completed: number | null;
  total: number | null;
} {
  const completed = baselineCompletedCount(plan);
  return { completed, total: completed === null ? null : (plan?.totalCount ?? plan?.todos.length ?? 0) };
}
