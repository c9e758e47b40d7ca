/** Describes an agent's current work for the rail. */
import { isShellLikeTool } from '@/sync/transcript/items/toolTraits';
import type { DisplayMessage, LivePlan, ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { asJsonObject } from '@/utils/json';
import { rememberEach } from '@/utils/remember';
import { baselineCompletedCount } from '../plan/completedTodos';

/** The rail suggests running a command in the background after this time. */
export const RAIL_SHELL_BACKGROUND_HINT_SECS = 60;
const COMMAND_MAX_CHARS = 80;

type RailStats = {
  toolCount: number;
  /** The command that has been running longest. */
  command?: string;
  startedAt?: number;
};

/** Memoized per transcript, since this runs at every change of the store. */
export const collectRailStats = rememberEach((messages: readonly DisplayMessage[]): RailStats => {
  const work: RailStats = { toolCount: 0 };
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

/** Returns the first line, shortened. Some agents pass a command as a list of words. */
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

/**
 * The progress of a plan. The counts include completed steps that the plan no longer lists, and are null while they are
 * unknown.
 */
export function todoCounts(plan: LivePlan | null | undefined): {
  completed: number | null;
  total: number | null;
} {
  const completed = baselineCompletedCount(plan);
  return { completed, total: completed === null ? null : (plan?.totalCount ?? plan?.todos.length ?? 0) };
}
