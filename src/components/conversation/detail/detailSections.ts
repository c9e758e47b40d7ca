/** The tabs of a conversation's detail panel, and which of them it opens with. */
import { WOBBA_AGENT_KIND } from '@/sync/session/conversationLineage';
import type { DaemonCapabilityStatus } from '@/sync/store/machineHooks';
import { t } from '@/text';

/**
 * The type and the runtime check below both derive from this list, so a new tab starts here, and
 * the record of labels then doesn't compile until it has a label. The order here has no effect on
 * the panel: conversationDetailSections sets that.
 */
const DETAIL_SECTIONS = [
  'progress',
  'overview',
  'activity',
  'decisions',
  'todos',
  'products',
  'memory',
  'schedule',
  'settings',
] as const;

export type DetailSection = (typeof DETAIL_SECTIONS)[number];

/** The reason for opening the panel: something that waits for the user, or something that is running. */
export type DetailFocus = 'waiting' | 'running';

/**
 * The getters call `t` at each read instead of once when the module loads, so a label isn't fixed
 * to the text that was current at import.
 */
export const DETAIL_SECTION_LABEL: Readonly<Record<DetailSection, string>> = {
  get progress() {
    return t('i18nSession.progress');
  },
  get overview() {
    return t('i18nSession.overview');
  },
  get activity() {
    return t('i18nSession.activity');
  },
  get decisions() {
    return t('i18nSession.decisions');
  },
  get todos() {
    return t('i18nSession.todos');
  },
  get products() {
    return t('i18nSession.products');
  },
  get memory() {
    return t('i18nSession.memory');
  },
  get schedule() {
    return t('i18nSession.schedule');
  },
  get settings() {
    return t('i18nSession.settings');
  },
};

/**
 * Compares exactly and accepts a value of any type, so 'Settings' or a number is rejected without
 * an error.
 */
export function isDetailSection(value: unknown): value is DetailSection {
  return DETAIL_SECTIONS.some((section) => section === value);
}

export function conversationDetailSections({
  isWobbaMain,
  profileCapable,
  workItems,
}: {
  isWobbaMain: boolean;
  /** The machine's memory plugin supports personas. */
  profileCapable: boolean;
  /** The machine supports work items, which replace activity, decisions and todos. */
  workItems: boolean;
}): DetailSection[] {
  // Memory needs both flags: a capable machine adds nothing to a conversation for which
  // isWobbaMain is false.
  const hasMemory = isWobbaMain && profileCapable;
  const sections: DetailSection[] = workItems
    ? ['progress', 'overview', 'products']
    : ['overview', 'decisions', 'todos', 'products'];
  if (!workItems && hasMemory) sections.unshift('activity');
  if (hasMemory) sections.push('memory');
  if (isWobbaMain) sections.push('schedule');
  sections.push('settings');
  return sections;
}

/**
 * Falls back step by step: the requested tab, then progress, then the older counterpart of the
 * request, then decisions if cards are open, and last activity or overview. The final overview
 * isn't checked against the list, so it relies on a list that contains it, as both layouts of
 * conversationDetailSections do.
 */
export function initialDetailSection(
  sections: readonly DetailSection[],
  requested: string | null | undefined,
  pendingCount = 0,
  focus?: DetailFocus | null,
): DetailSection {
  const wanted = sections.find((section) => section === requested);
  if (wanted) return wanted;
  if (sections.includes('progress')) return 'progress';

  // Reached only if the list has no progress tab. If progress is requested with the focus
  // 'running' and there is no activity tab either, the counterpart is dropped: two open cards then
  // give decisions, and none gives overview.
  const counterpart = counterpartOf(requested, focus);
  if (counterpart && sections.includes(counterpart)) return counterpart;
  if (pendingCount > 0 && sections.includes('decisions')) return 'decisions';
  return sections.includes('activity') ? 'activity' : 'overview';
}

/** The tab that replaces the requested one on a machine without work items. */
function counterpartOf(requested: string | null | undefined, focus: DetailFocus | null | undefined) {
  switch (requested) {
    case 'progress':
    case 'activity':
    case 'decisions':
    case 'todos':
      if (focus === 'waiting') return 'decisions';
      if (requested === 'decisions') return 'decisions';
      if (focus === 'running') return 'activity';
      // Progress without a focus has no single counterpart, so null leaves the choice to the
      // caller's later steps.
      return requested === 'progress' ? null : requested;
    default:
      return null;
  }
}

/** The tab that a control in the conversation's header opens. */
export function detailJump(
  trigger: 'avatar' | 'entry' | DetailFocus,
  pendingCount: number,
  memoryHasNews = false,
): { section?: DetailSection; focus?: DetailFocus } {
  // Waiting requests take precedence over news of the memory. The result may name progress for a
  // panel without that tab: given the same focus, initialDetailSection turns progress with
  // 'waiting' into decisions. An empty result asks for no tab at all.
  switch (trigger) {
    case 'avatar':
      if (pendingCount > 0) return { section: 'progress', focus: 'waiting' };
      return memoryHasNews ? { section: 'memory' } : {};
    case 'entry':
      return pendingCount > 0 ? { section: 'progress', focus: 'waiting' } : { section: 'progress' };
    case 'waiting':
    case 'running':
      return { section: 'progress', focus: trigger };
  }
}

export function detailKindLabel({
  agentKind,
  isWobbaMain,
}: {
  agentKind: string | null | undefined;
  isWobbaMain: boolean;
}): string {
  // The flag wins over the kind. An empty kind is treated like a missing one and gets the general
  // label.
  if (isWobbaMain || agentKind === WOBBA_AGENT_KIND) return 'Wobba';
  return agentKind || t('i18nSession.conversation');
}

/**
 * Any status other than 'supported' selects the legacy mode.
 */
export function workItemsDetailMode(capability: DaemonCapabilityStatus): 'progress' | 'legacy' {
  return capability === 'supported' ? 'progress' : 'legacy';
}
