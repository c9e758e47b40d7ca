/** Says in plain words what a persona does right now, by the tool that it uses. */
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import { trimmedField } from '@/utils/trimmedField';
import { describeToolStep, type ToolStep } from '../../transcript/items/toolStep';
import {
  cleanHumanStepTitle,
  hostOf,
  TOOL_STEP_MAX,
  truncateStepText,
} from '../../transcript/items/toolStepText';
import type { ToolCall } from '../../transcript/reducer/reducerTypes';

const DETAIL_MAX = 20;

/** A text that looks like a path, a command or an address means nothing to most people. */
const TECHNICAL = /[\\/$`]/;

const VIEWING_COMMANDS: ReadonlySet<string | undefined> = new Set([
  'screenshot',
  'semantic-snapshot',
  'semantic-search',
  'semantic-inspect',
  'page-info',
]);

type Described = Pick<ToolCall, 'name' | 'step'> & { input?: unknown };

export function isWebSearchTool(name: string): boolean {
  return name === 'websearch' || name.includes('web_search');
}

export function isWebFetchTool(name: string): boolean {
  return name === 'fetch' || name === 'webfetch' || name.includes('web_fetch');
}

export function wobbaStepLabel(tool: Described): string {
  const name = tool.name.trim().toLowerCase();
  const step = tool.step ?? describeToolStep(tool);
  return name && step ? labelFromToolStep(name, step, asJsonObject(tool.input)) : t('i18nWobba.doingStep');
}

/** Some tools say more by their name than by the kind of their step. */
function labelFromToolStep(name: string, step: ToolStep, input: Record<string, unknown>): string {
  if (/^(?:bash|shell)$|exec|command/.test(name)) return t('i18nWobba.runningCommand');
  if (name === 'describe_image') return t('i18nWobba.viewingImage');
  if (name === 'list' || name === 'ls') return t('i18nWobba.viewingFolder');
  if (isWebFetchTool(name)) return viewing(hostOf(trimmedField(input, 'url') ?? '') ?? step.detail);
  if (name === 'browser' && trimmedField(input, 'command')) return browserStep(input, step.detail);
  return labelOfKind(step, isWebSearchTool(name));
}

function labelOfKind({ kind, detail }: ToolStep, onTheWeb: boolean): string {
  switch (kind) {
    case 'intent':
      return intentLine(detail) ?? t('i18nWobba.doingStep');
    case 'plan':
      return detail
        ? t('i18nWobba.planningDetail', { detail: truncateStepText(detail, DETAIL_MAX) })
        : t('i18nWobba.planning');
    case 'delegate':
      return detail
        ? t('i18nWobba.arrangingDetail', { detail: truncateStepText(detail, DETAIL_MAX) })
        : t('i18nWobba.arrangingThreads');
    case 'memory':
      return withDetail(t('i18nWobba.checkingMemory'), detail, t('i18nWobba.checkingMemory'));
    case 'search':
      return onTheWeb
        ? withDetail(t('i18nWobba.searching'), detail, t('i18nWobba.searchingWeb'))
        : withDetail(t('i18nWobba.finding'), detail, t('i18nWobba.searchingItems'));
    case 'find':
      return t('i18nWobba.findingFiles');
    case 'open':
      return opening(detail);
    case 'view':
      return viewing(detail);
    case 'operate':
      return usingPage(detail);
    case 'read':
      return withDetail(t('i18nWobba.reading'), detail, t('i18nWobba.readingFile'));
    case 'write':
      return withDetail(t('i18nWobba.writing'), detail, t('i18nWobba.writingFile'));
    case 'edit':
      return withDetail(t('i18nWobba.editing'), detail, t('i18nWobba.editingFile'));
    case 'run':
      return t('i18nWobba.runningCommand');
    case 'image':
      return t('i18nWobba.generatingImage');
    case 'computer':
      return t('i18nWobba.usingComputer');
    case 'skill':
      return t('i18nWobba.preparingSkill');
    case 'other':
      return t('i18nWobba.doingStep');
  }
}

function browserStep(input: Record<string, unknown>, fallbackDetail: string | null): string {
  const field = (name: string) => trimmedField(input.args, name) ?? trimmedField(input, name);
  const command = trimmedField(input, 'command')?.toLowerCase();
  const page = field('title') ?? field('pageTitle') ?? hostOf(field('url') ?? '') ?? fallbackDetail;
  const action = trimmedField(asJsonObject(input.args).action, 'kind') ?? trimmedField(input.action, 'kind');
  const isAction = command === 'click' || command === 'semantic-step';
  switch (isAction ? action?.toLowerCase() : command) {
    case 'fill-input':
    case 'type':
      return t('i18nWobba.fillingPage');
    case 'scroll':
      return t('i18nWobba.scrollingPage');
  }
  if (isAction) return t('i18nWobba.clickingPage');
  if (command === 'open' || command === 'new-tab') return opening(page);
  return VIEWING_COMMANDS.has(command) ? viewing(page) : usingPage(page);
}

const opening = (detail: string | null) =>
  withDetail(t('i18nWobba.opening'), detail, t('i18nWobba.openingPage'));
const viewing = (detail: string | null) =>
  withDetail(t('i18nWobba.viewing'), detail, t('i18nWobba.viewingPage'));
const usingPage = (detail: string | null) =>
  withDetail(t('i18nWobba.usingPage'), detail, t('i18nWobba.usingPage'));

function withDetail(verb: string, detail: string | null, alone: string): string {
  const cut = detail && truncateStepText(detail, DETAIL_MAX);
  return cut ? `${verb} ${cut}` : alone;
}

function intentLine(detail: string | null): string | null {
  const title = cleanHumanStepTitle(detail);
  return title && !TECHNICAL.test(title) ? truncateStepText(title, TOOL_STEP_MAX) : null;
}
