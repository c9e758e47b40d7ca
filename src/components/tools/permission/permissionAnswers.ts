/** The answers to a permission request: which of them are offered, and which one was given. */
import type { ToolPermission } from '@/sync/transcript/reducer/reducerTypes';
import { asJsonObject } from '@/utils/json';
import { commandFromInput } from './permissionDetails';

/** "for-tool" and "all-edits" also allow what comes later in the session. */
export type PermissionAnswer = 'refuse' | 'for-tool' | 'all-edits' | 'allow';

const EDIT_TOOLS: ReadonlySet<string> = new Set([
  'Edit',
  'MultiEdit',
  'Write',
  'NotebookEdit',
  'exit_plan_mode',
  'ExitPlanMode',
]);

export function offeredPermissionAnswers(toolName: string): PermissionAnswer[] {
  if (EDIT_TOOLS.has(toolName)) return ['refuse', 'all-edits', 'allow'];
  return toolName ? ['refuse', 'for-tool', 'allow'] : ['refuse', 'allow'];
}

/** Under which rule the tool runs without asking again: a shell command only as this very command line. */
export function permissionRule(toolName: string, input: unknown): string {
  const { command } = asJsonObject(input);
  const line = (typeof command === 'string' && command) || commandFromInput(input);
  return toolName === 'Bash' && line ? `Bash(${line})` : toolName;
}

/** Null while the request waits. */
export function recordedPermissionAnswer(
  { status, mode, allowedTools = [] }: Pick<ToolPermission, 'status' | 'mode' | 'allowedTools'>,
  toolName: string,
  input: unknown,
): PermissionAnswer | null {
  if (status === 'pending') return null;
  if (status !== 'approved') return 'refuse';
  const isAllowed = [toolName, permissionRule(toolName, input)].some((rule) => allowedTools.includes(rule));
  const given = mode === 'acceptEdits' ? 'all-edits' : isAllowed ? 'for-tool' : 'allow';
  // Other clients and the machine's own rules can give an answer that isn't offered here.
  return offeredPermissionAnswers(toolName).includes(given) ? given : 'allow';
}
