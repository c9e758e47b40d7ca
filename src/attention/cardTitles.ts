/** The titles of cards: a permission names the action it asks for, and what that is done to. */
import { t } from '@/text';
import { isJsonObject } from '@/utils/json';
import { cardFact, cardTitle, type DecisionCard } from './decisionCard';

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
  const fact = card.kind === 'permission' ? cardFact(card, 'permission') : null;
  if (!isJsonObject(fact)) return cardTitle(card);
  const tool = fact.tool || fact.toolName;
  if (typeof tool !== 'string' || !tool) return cardTitle(card);
  return permissionTitleFor(tool, card.draftAction ?? fact.input);
}

function permissionTitleFor(tool: string, input: unknown): string {
  if (tool.startsWith('mcp__')) return t('i18nWobba.externalTool');
  const [action, , fields] = ACTIONS.find(([, tools]) => tools.some((name) => name === tool)) ?? [
    'performAction',
    [],
    FILE,
  ];
  const label = t(`i18nWobba.${action}`);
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
