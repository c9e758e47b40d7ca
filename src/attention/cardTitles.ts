/** The titles of cards: a permission names the action it asks for, and what that is done to. */
import { t } from '@/text';
import { isJsonObject } from '@/utils/json';
import { cardFact, cardTitle, type DecisionCard, type DecisionCardOption } from './decisionCard';

const TARGET_MAX_CHARS = 36;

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

export function decisionTitleFor(card: DecisionCard): string {
  const asked = askedPermission(card);
  return asked ? permissionTitleFor(asked.tool, asked.input) : cardTitle(card);
}

/** What a permission card asks for; null for a card that names no tool. */
export function askedPermission(card: DecisionCard): { tool: string; input: unknown } | null {
  const fact = card.kind === 'permission' ? cardFact(card, 'permission') : null;
  if (!isJsonObject(fact)) return null;
  const tool = fact.tool || fact.toolName;
  return typeof tool === 'string' && tool ? { tool, input: card.draftAction ?? fact.input } : null;
}

/** Machines word the options of a permission for themselves; the known ones are worded in the user's language. */
export function permissionOptionLabel({ id, label }: DecisionCardOption, tool: string): string {
  switch (id) {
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

function actionOf(tool: string): { label: string; fields: readonly string[] } {
  if (tool.startsWith('mcp__')) return { label: t('i18nWobba.externalTool'), fields: [] };
  const [action, , fields] = ACTIONS.find(([, tools]) => tools.some((name) => name === tool)) ?? [
    'performAction',
    [],
    FILE,
  ];
  return { label: t(`i18nWobba.${action}`), fields };
}

function permissionTitleFor(tool: string, input: unknown): string {
  const { label, fields } = actionOf(tool);
  const values = isJsonObject(input) ? fields.map((field) => input[field]) : [];
  const value = values.map((text) => (typeof text === 'string' ? text.trim() : '')).find(Boolean);
  if (!value) return label;
  const target = fields === FILE ? (value.split('/').findLast(Boolean) ?? value) : value;
  return `${label}：${plainTitle(target, TARGET_MAX_CHARS)}`;
}

/** One line without the marks of markdown. */
export function plainTitle(text: string, max = 20): string {
  const characters = [
    ...text
      .replace(/```[\s\S]*?```/g, ' ')
      .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
      .replace(/[*_`~]+/g, '')
      .replace(/^ {0,3}(?:#{1,6}|[>+-]|\d+\.)\s+/gm, '')
      .replace(/\s+/g, ' ')
      .trim(),
  ];
  return characters.slice(0, max).join('') + (characters.length > max ? '…' : '');
}
