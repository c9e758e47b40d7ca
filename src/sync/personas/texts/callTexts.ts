/** What a conversation says of a voice call with a persona, and why a call could not start. */
import { t } from '@/text';
import type { Metadata } from '../../session/sessionMetadata';
import type { DisplayMessage } from '../../transcript/reducer/reducerTypes';
import { UNNAMED_WOBBA } from '../wobbaRecords';
import { listCallRecords, type SummarySection, sectionsFromSummary } from './callRecords';

type CallMetadata = Pick<Metadata, 'liveCallOf' | 'liveCallRecord'>;

export type CallSessionView = {
  mainThreadId: string;
  /** The call has messages of its own. Without them, the sections summarise its outcome. */
  showTranscript: boolean;
  duration: string | null;
  sections: readonly SummarySection[];
  noTranscriptNote: string | null;
};

/** A persona's chat doesn't show where it works. */
export function sessionHeaderSubtitle(header: {
  callSubtitle?: string | null;
  isWobba: boolean;
  description?: string | null;
  pathLabel?: string | null;
}): string | undefined {
  if (header.callSubtitle) return header.callSubtitle;
  return header.isWobba ? undefined : header.description || header.pathLabel || undefined;
}

export function callHeaderSubtitle(metadata: CallMetadata | null | undefined): string | undefined {
  if (!metadata?.liveCallOf?.trim()) return undefined;
  const duration = metadata.liveCallRecord?.duration?.trim();
  return duration ? t('i18nWobba.callHeader', { duration }) : t('i18nWobba.call');
}

/** Null for a conversation that is no call. `mainMessages` are those of the persona's main conversation. */
export function callSessionView(
  metadata: CallMetadata | null | undefined,
  sessionId: string,
  messageCount: number,
  mainMessages: readonly DisplayMessage[] = [],
): CallSessionView | null {
  const mainThreadId = metadata?.liveCallOf?.trim();
  if (!mainThreadId) return null;
  const record = metadata?.liveCallRecord;
  if (messageCount > 0) {
    const duration = record?.duration ?? null;
    return { mainThreadId, showTranscript: true, duration, sections: [], noTranscriptNote: null };
  }
  const outcome = record ? recordedOutcome(record) : outcomeInMainConversation(sessionId, mainMessages);
  return { mainThreadId, showTranscript: false, ...outcome, noTranscriptNote: t('i18nWobba.noTranscript') };
}

function recordedOutcome(record: NonNullable<CallMetadata['liveCallRecord']>) {
  const lists = [
    [t('i18nWobba.assignments'), record.assignments],
    [t('i18nWobba.decisions'), record.decisions],
    [t('i18nWobba.unresolved'), record.unresolved],
  ] as const;
  const sections = lists.map(([title, items = []]) => ({
    title,
    items: items.map((item) => item.trim()).filter(Boolean),
  }));
  return { duration: record.duration ?? null, sections: sections.filter(({ items }) => items.length > 0) };
}

function outcomeInMainConversation(callSessionId: string, messages: readonly DisplayMessage[]) {
  const record = listCallRecords(messages).find((call) => call.callSessionId === callSessionId);
  return { duration: record?.duration ?? null, sections: sectionsFromSummary(record?.summary ?? '') };
}

export function callDisabledMessage(name: string | null | undefined): string {
  return t('i18nWobba.callEnableHint', { name: shownName(name) });
}

/** The reason stands at the beginning, and some of the patterns are slow on a long text. */
const REASON_MAX_CHARS = 2000;

/**
 * The first pattern that matches decides the text. Machines answer in Chinese, devices in English. What a machine says
 * of its voice service is meant for people, unless it contains an id.
 */
const FAILURES: readonly (readonly [pattern: RegExp, text: (name: string, details: string) => string])[] = [
  [/已经在通话中|already in a call/, () => t('i18nWobba.alreadyInCall')],
  [/未开启|featureDisabled/, (name) => t('i18nWobba.callNotEnabled', { name })],
  [/需要先登录|未登录|unauthori[sz]ed|\b401\b/i, () => t('i18nWobba.callLogin')],
  [
    /语音服务不可用|凭据|credential|媒体服务未配置/i,
    (name) => t('i18nWobba.callServiceUnavailable', { name }),
  ],
  [
    /permission[\s_-]*denied|notallowederror|\bundetermined\b|麦克风.*权限|权限.*麦克风|未授权/i,
    () => t('i18nWobba.micPermission'),
  ],
  [
    /could not start microphone|audio\s*session|notreadableerror|\bbusy\b|\bin use\b|麦克风启动失败|麦克风.*占用/i,
    () => t('i18nWobba.micBusy'),
  ],
  [/^(?!.*[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}).*语音模型服务/is, (_name, details) => details],
  [/联系人|contact/i, (name) => t('i18nWobba.callContactMissing', { name })],
  [/主对话/, (name) => t('i18nWobba.callMainNotReady', { name })],
  [/timeout|超时|not connected|network|网络/i, () => t('i18nWobba.callTimeout')],
];

export function describeCallFailure(
  message: string | null | undefined,
  wobbaName: string | null | undefined,
): string {
  const details = message?.trim() ?? '';
  if (details === t('i18nLive.callCancelled')) return details;
  const name = shownName(wobbaName);
  const beginning = details.slice(0, REASON_MAX_CHARS);
  const reason = FAILURES.find(([pattern]) => pattern.test(beginning));
  return reason ? reason[1](name, details) : t('i18nWobba.callGenericFailure', { name });
}

function shownName(name: string | null | undefined): string {
  return name?.trim() || UNNAMED_WOBBA;
}
