/** The reports with which child threads come back, and which failures a persona's chat leaves out. */
import { t } from '@/text';
import type { DisplayMessage } from '../../transcript/reducer/reducerTypes';
import { threadTitleFromText } from './threadTitle';

export type ThreadReport = { childSessionId: string | null; status: 'done' | 'failed'; result: string };

const CHINESE_HEADER =
  /^\[子会话(完成|受阻)\]\s*(?:你派出的子会话|你派发的任务节点|从你这里 fork 出的会话|本会话)(?:（[^）]*）)?\s*(\S+)[^\n]*/;
const ENGLISH_HEADER = /^\[Task (Complete|Failed|Blocked)\]([^\n]*)/;
/** The English header does not name the child: the id of its message does. */
const REPORT_MESSAGE_ID = /^owner-report:([^#]+):[^:#]+(?:#|$)/;

const GENERIC_NAME = /^(?:task(?:[-_]?\d+)?|子任务|background run|worker)$/i;
const RESULT_AS_TITLE_MAX_CHARS = 16;
const LOOKS_TECHNICAL = /[A-Za-z_]{4}|\d{3}|[0-9a-f]{8}-/;

export function parseThreadReport(text: string, messageId?: string): ThreadReport | null {
  const [chinese, outcome, childSessionId = null] = CHINESE_HEADER.exec(text) ?? [];
  if (chinese) {
    return {
      childSessionId,
      status: outcome === '完成' ? 'done' : 'failed',
      result: text.slice(chinese.length).trim(),
    };
  }
  const [english, state] = ENGLISH_HEADER.exec(text) ?? [];
  if (!english) return null;
  return {
    childSessionId: REPORT_MESSAGE_ID.exec(messageId ?? '')?.[1] ?? null,
    status: state === 'Complete' ? 'done' : 'failed',
    result: text
      .slice(english.length)
      .trim()
      .replace(/^Error:\s*/, ''),
  };
}

/** The threads whose report stands among the messages. */
export function reportedThreadIds(messages: readonly DisplayMessage[]): ReadonlySet<string> {
  return new Set(
    messages.flatMap((message) =>
      message.kind === 'user-text'
        ? (parseThreadReport(message.text, message.realID ?? message.id)?.childSessionId ?? [])
        : [],
    ),
  );
}

/** The task's name in an English header, unless it is a generic word. The header's last word is an id. */
export function reportHeaderLabel(text: string): string | null {
  const rest = ENGLISH_HEADER.exec(text)?.[2]?.trimEnd() ?? '';
  const name = /^\s(.*)\s\S+$/.exec(rest)?.[1]?.trim();
  return name && !GENERIC_NAME.test(name) && name.toLowerCase() !== 'dreaming' ? name : null;
}

export function wobbaReportTitle(
  threadTitle: string | null | undefined,
  headerLabel: string | null | undefined,
  resultText: string,
): string {
  const named = [threadTitle, headerLabel]
    .map(threadTitleFromText)
    .find((title) => title && !GENERIC_NAME.test(title));
  if (named) return named;
  const resultTitle = threadTitleFromText(resultText);
  const servesAsTitle =
    resultTitle && [...resultTitle].length <= RESULT_AS_TITLE_MAX_CHARS && !LOOKS_TECHNICAL.test(resultTitle);
  return servesAsTitle ? resultTitle : t('i18nWobba.thisTask');
}

/** The ids of the messages to leave out: failed reports, and errors that repeat with no reply between them. */
export function wobbaFailureFold(messages: readonly DisplayMessage[]): ReadonlySet<string> {
  const hidden = new Set<string>();
  const errorsSeen = new Set<string>();
  for (const message of messages) {
    if (message.kind === 'user-text') {
      if (parseThreadReport(message.text)?.status === 'failed') hidden.add(message.id);
    } else if (message.kind === 'agent-text' && message.error) {
      const error = `${message.error.code ?? ''}\n${message.text.trim()}`;
      if (errorsSeen.has(error)) hidden.add(message.id);
      errorsSeen.add(error);
    } else if (message.kind === 'agent-text' && message.text) errorsSeen.clear();
  }
  return hidden;
}
