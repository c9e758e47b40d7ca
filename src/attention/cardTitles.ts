/** The titles of cards: a permission names the action it asks for, and what that is done to. */

import { cronLabel, onceLabel } from '@/sync/tasks/cronLabel';
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import { trimmedField } from '@/utils/trimmedField';
import { cardFact, cardTitle, type DecisionCard } from './decisionCard';

const TARGET_MAX_CHARS = 36;
const TASK_MAX_CHARS = 60;
/** A title needs no more of a long text, and the search for links grows with the square of its length. */
const TITLE_SOURCE_MAX_CHARS = 2000;

const THREAD = ['title', 'name'];
const FILE = ['file_path', 'path', 'target_file'];

/** The label of an action, its tools, and the fields of their input that may name the target. */
const ACTIONS = [
  ['dispatchThread', ['dispatch_task'], ['task', 'prompt', 'description']],
  ['messageThread', ['send_to_thread'], THREAD],
  ['closeThread', ['close_task_thread'], THREAD],
  ['stopThread', ['stop_task_thread'], THREAD],
  ['runCommand', ['shell', 'bash', 'Bash', 'exec_command'], ['command', 'cmd']],
  ['writeFile', ['write', 'Write'], FILE],
  ['editFile', ['edit', 'Edit', 'MultiEdit', 'apply_patch'], FILE],
  ['readFile', ['read', 'Read'], FILE],
  ['openPage', ['fetch'], ['url']],
  ['searchWeb', ['websearch'], ['query']],
  ['operateBrowser', ['browser'], []],
  ['operateComputer', ['computer_use'], []],
  ['useMemory', ['memory'], []],
  ['scheduleTask', ['schedule', 'schedule_task', 'CronCreate'], ['name']],
  ['useSkill', ['skill'], ['id', 'skill_id', 'name']],
  ['viewImage', ['describe_image', 'read_image'], FILE],
] as const;
/**
 * Actions whose target is prose. All others have commands, paths, addresses and names, in which every character counts.
 */
const PROSE_ACTIONS: ReadonlySet<string> = new Set([
  'dispatchThread',
  'messageThread',
  'closeThread',
  'stopThread',
  'scheduleTask',
]);
const EXTERNAL_TOOL = ['externalTool', [], []] as const;
const OTHER_TOOL = ['performAction', [], FILE] as const;

/** One labelled line of what a card is about. */
export type DetailRow = {
  label: string;
  value: string;
  monospace?: boolean;
  /** The tool's own view shows all of the value, in a better form. */
  isInView?: boolean;
};

export function decisionTitleFor(card: DecisionCard): string {
  const tool = permissionToolOf(card);
  return tool ? permissionTitleFor(tool, permissionInputOf(card)) : cardTitle(card);
}

/** The tool that a permission card asks for; null for a card that names none. */
export function permissionToolOf(card: DecisionCard): string | null {
  const { tool, toolName } = permissionFact(card);
  const name = tool || toolName;
  return typeof name === 'string' && name ? name : null;
}

export function permissionInputOf(card: DecisionCard): unknown {
  return card.draftAction ?? permissionFact(card).input ?? null;
}

function permissionFact(card: DecisionCard): Record<string, unknown> {
  return card.kind === 'permission' ? asJsonObject(cardFact(card, 'permission')) : {};
}

/** Machines word the options of a permission for themselves; the known ones are worded in the user's language. */
export function permissionOptionLabel(optionId: string, tool: string, label: string): string {
  switch (optionId) {
    case 'allow_once':
      return t('i18nWobba.allowOnce');
    case 'allow_tool':
      return t('i18nWobba.alwaysAllowAction', { action: actionOf(tool).label });
    case 'deny':
      return t('i18nWobba.deny');
    default:
      return label;
  }
}

/**
 * The input, below the tool's name where the title doesn't say what the tool does. Of a schedule, only the task, its time
 * and its whole prompt.
 */
export function permissionDetailRows(
  tool: string,
  input: unknown,
  rows: readonly DetailRow[],
  now?: Date,
): DetailRow[] {
  const { name, isKnown } = actionOf(tool);
  const schedule = name === 'scheduleTask' ? scheduleRows(asJsonObject(input), now) : [];
  if (schedule.length > 0) return schedule;
  const inputRows = rows.map((row) => ({
    ...row,
    label: row.label === tool ? t('i18nWobba.parameters') : row.label,
    value: row.monospace ? row.value : plainLines(row.value),
  }));
  return isKnown
    ? inputRows
    : [{ label: t('i18nWobba.tool'), value: toolLabel(tool), monospace: true }, ...inputRows];
}

/** `mcp__bank__transfer` gives "bank · transfer": the server, and which of its tools. */
export function toolLabel(tool: string): string {
  return tool.replace(/^mcp__(.+?)__(?=.)/, '$1 · ');
}

/** Empty if the task has no name or no time, and only its whole input says what it is about. */
function scheduleRows(input: Record<string, unknown>, now?: Date): DetailRow[] {
  const task = plainTitle(trimmedField(input, 'name') ?? '', TASK_MAX_CHARS);
  const cron = typeof input.cron === 'string' ? input.cron.trim() : trimmedField(input, 'schedule_cron');
  const time = cron ? (cronLabel(cron, now) ?? cron) : onceLabel(trimmedField(input, 'schedule_at') ?? '');
  if (!task || !time) return [];
  const prompts = ['prompt', 'task_prompt'].flatMap((field) => trimmedField(input, field) ?? []);
  return [
    { label: t('i18nWobba.task'), value: task },
    { label: t('i18nWobba.time'), value: time },
    ...prompts.map((text) => ({ label: t('settingsScheduledTasks.taskPrompt'), value: plainLines(text) })),
  ];
}

function actionOf(tool: string) {
  const known = ACTIONS.find(([, tools]) => tools.some((name) => name === tool));
  const [name, , fields] = known ?? (tool.startsWith('mcp__') ? EXTERNAL_TOOL : OTHER_TOOL);
  return { name, label: t(`i18nWobba.${name}`), fields, isKnown: !!known };
}

export function permissionTitleFor(tool: string, input: unknown): string {
  const { name, label, fields } = actionOf(tool);
  const value = fields.map((field) => trimmedField(input, field)).find(Boolean);
  if (!value) return label;
  const target = fields === FILE ? (value.split('/').findLast(Boolean) ?? value) : value;
  const title = PROSE_ACTIONS.has(name)
    ? plainTitle(target, TARGET_MAX_CHARS)
    : oneLine(target, TARGET_MAX_CHARS);
  return `${label}：${title}`;
}

/** Only around words: marks within one belong to names such as `__init__.py` and `orders_2024`. */
const EMPHASIS = /(^|[\s(])(\*\*|__|~~)(?=\S)(.{1,500}?)\2(?=$|\s|[),.;:!?](?:\s|$))/gm;

/** One line without the marks of markdown. */
export function plainTitle(text: string, max = 20): string {
  const plain = text
    .slice(0, TITLE_SOURCE_MAX_CHARS)
    .replace(/```[\s\S]*?```/g, ' ')
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(EMPHASIS, '$1$3')
    .replace(/`/g, '')
    .replace(/^ {0,3}(?:#{1,6}|[>+-]|\d+\.)\s+/gm, '');
  return oneLine(plain, max);
}

function oneLine(text: string, max: number): string {
  const characters = [...text.slice(0, TITLE_SOURCE_MAX_CHARS).replace(/\s+/g, ' ').trim()];
  return characters.slice(0, max).join('') + (characters.length > max ? '…' : '');
}

/** Several lines without the marks of markdown; list items keep a dot, and links their address. */
function plainLines(text: string): string {
  return text
    .replace(/```[\w-]*\n?/g, '')
    .replace(/!?\[([^\]]{0,500})\]\(([^)]{0,2000})\)/g, '$1 ($2)')
    .replace(EMPHASIS, '$1$3')
    .replace(/`/g, '')
    .replace(/^ {0,3}(?:#{1,6}|>)\s?/gm, '')
    .replace(/^ {0,3}[-+*]\s+/gm, '· ')
    .trim();
}
