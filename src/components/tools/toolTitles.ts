/** Titles and subtitles of the tools that work with files, commands, plans and the machine's own services. */
import { onceLabel } from '@/sync/tasks/cronLabel';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { isJsonObject } from '@/utils/json';
import { resolvePath } from '@/utils/paths';
import { hostOf, inputOf, shorten, type ToolRuleContext, textIn } from './toolRule';

const SUBTITLE_MAX_CHARS = 60;
const COMMAND_MAX_CHARS = 20;
const PROMPT_MAX_CHARS = 50;

/** One line, or null when there is nothing to read. */
export function truncateForSubtitle(value: unknown, max = SUBTITLE_MAX_CHARS): string | null {
  // A command can be megabytes long, and only its start is shown.
  const text = textIn(value)
    ?.trim()
    .slice(0, 20 * max)
    .replace(/\s+/g, ' ');
  return text ? shorten(text, max) : null;
}

/** What a scheduled task does, or else when it runs. */
export function scheduleSubtitle(tool: Pick<ToolCall, 'input'>): string | null {
  const input = inputOf(tool);
  const task = truncateForSubtitle(input.prompt ?? input.task_prompt);
  if (task) return task;
  const cron = textIn(input.cron ?? input.schedule_cron);
  if (cron) return cron.trim();
  const time = textIn(input.schedule_at);
  if (time) return onceLabel(time.trim());
  const { schedule_in_seconds: delay, schedule_every_seconds: interval } = input;
  if (typeof delay === 'number') return t('tools.scheduleInSeconds', { seconds: delay });
  if (typeof interval === 'number') return t('tools.scheduleEverySeconds', { seconds: interval });
  return truncateForSubtitle(input.name);
}

/** Commands that say enough without their arguments. */
const SELF_EXPLANATORY_COMMANDS = new Set([
  'cd',
  'ls',
  'pwd',
  'mkdir',
  'rm',
  'cp',
  'mv',
  'npm',
  'yarn',
  'git',
]);

export function terminalDescription({ tool }: ToolRuleContext): string {
  const command = textIn(inputOf(tool).command);
  if (!command) return t('tools.names.terminal');
  const [program = ''] = command.split(' ', 1);
  const cmd = SELF_EXPLANATORY_COMMANDS.has(program) ? program : shorten(command, COMMAND_MAX_CHARS);
  return t('tools.desc.terminalCmd', { cmd });
}

export function readFileTitle(context: ToolRuleContext): string {
  return filePath(context) ?? firstLocation(context) ?? t('tools.names.readFile');
}

export function readLocationsTitle(context: ToolRuleContext): string {
  return firstLocation(context) ?? filePath(context) ?? t('tools.names.readFile');
}

export function multiEditTitle(context: ToolRuleContext): string {
  return pathWithEdits(context, 2) ?? t('tools.names.editFile');
}

export function editCountStatus(context: ToolRuleContext): string | null {
  return pathWithEdits(context, 1);
}

/** The edited file, where an agent wraps its call in a record of its own. */
export function toolCallEditTitle({ tool, metadata }: ToolRuleContext): string {
  const input = inputOf(tool);
  const call = isJsonObject(input.toolCall) ? input.toolCall : {};
  const edited = firstPath(call.content);
  const title = textIn(call.title);
  if (!edited && title) return title;
  const path = edited ?? firstPath(input.input) ?? textIn(input.path);
  return path ? resolvePath(path, metadata) : t('tools.names.editFile');
}

export function fetchDescription({ tool }: ToolRuleContext): string {
  const { prompt, url } = inputOf(tool);
  const question = textIn(prompt);
  if (question) return shorten(question, PROMPT_MAX_CHARS);
  return hostOf(textIn(url) ?? '') ?? t('tools.names.fetchUrl');
}

export function planDescription({ tool }: ToolRuleContext): string {
  const { explanation, todos } = inputOf(tool);
  const reason = textIn(explanation);
  if (reason) return reason.trim();
  return Array.isArray(todos) && todos.length > 0
    ? t('tools.desc.todoListCount', { count: todos.length })
    : t('tools.names.updatePlan');
}

export function memoryTitle({ tool }: ToolRuleContext): string {
  switch (inputOf(tool).action) {
    case 'save':
      return t('tools.names.memorySave');
    case 'recall':
      return t('tools.names.memoryRecall');
    case 'read':
      return t('tools.names.memoryRead');
    case 'list':
      return t('tools.names.memoryList');
    default:
      return t('tools.names.memory');
  }
}

export function skillTitle({ tool }: ToolRuleContext): string {
  switch (inputOf(tool).operation) {
    case 'list':
      return t('tools.skill.installed');
    case 'activate':
      return t('tools.skill.activate');
    case 'deactivate':
      return t('tools.skill.deactivate');
    case 'search':
      return t('tools.skill.search');
    case 'browse':
      return t('tools.skill.browse');
    case 'install':
      return t('tools.skill.install');
    default:
      return t('tools.skill.title');
  }
}

export function runsTitle({ tool }: ToolRuleContext): string {
  const operation = textIn(inputOf(tool).op);
  switch (operation) {
    case null:
      return t('tools.runs.title');
    case 'list':
      return t('tools.runs.list');
    case 'get':
      return t('tools.runs.status');
    case 'logs':
      return t('tools.runs.logs');
    case 'cancel':
      return t('tools.runs.cancel');
    case 'stop':
      return t('tools.runs.stop');
    case 'write':
      return t('tools.runs.write');
    default:
      return t('tools.runOperation', { operation });
  }
}

function filePath({ tool, metadata }: ToolRuleContext): string | null {
  const path = textIn(inputOf(tool).file_path);
  return path && resolvePath(path, metadata);
}

function firstLocation({ tool, metadata }: ToolRuleContext): string | null {
  const path = firstPath(inputOf(tool).locations);
  return path && resolvePath(path, metadata);
}

function firstPath(list: unknown): string | null {
  const first: unknown = Array.isArray(list) ? list[0] : null;
  return isJsonObject(first) ? textIn(first.path) : null;
}

/** The file's path, with the number of edits if there are at least `minCount`. */
function pathWithEdits(context: ToolRuleContext, minCount: number): string | null {
  const path = filePath(context);
  const { edits } = inputOf(context.tool);
  const count = Array.isArray(edits) ? edits.length : 0;
  return path && count >= minCount ? t('tools.desc.multiEditEdits', { path, count }) : path;
}
