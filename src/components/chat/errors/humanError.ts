/**
 * Sorts the raw failure texts of agents, machines and the server into kinds, each of which a plain sentence explains.
 */
import { t } from '@/text';

export const HUMAN_ERROR_ACTION = {
  sessionNeedsRepair: 'reportIssue',
  contentBlocked: 'none',
  tenantPoolExhausted: 'switchModel',
  tenantSeatExpired: 'none',
  tenantDisabled: 'none',
  quota: 'none',
  network: 'reportIssue',
  modelUnavailable: 'reportIssue',
  stillRunning: 'none',
  invalidImage: 'reportIssue',
  permission: 'reportIssue',
  dreamFailed: 'reportIssue',
  toolFailed: 'reportIssue',
  failed: 'reportIssue',
} as const;

export type HumanErrorKind = keyof typeof HUMAN_ERROR_ACTION;

const POOL_EXHAUSTED = /tenant_pool_exhausted|团队订阅额度暂时用完了/i;

/**
 * Two phrases on one line, in this order. Only the line's first `before` is tried: a plain `before.*after` starts over
 * at each one, and failure texts can be a megabyte long.
 */
function onOneLine(before: RegExp, after: RegExp): Pick<RegExp, 'test'> {
  return {
    test: (text) =>
      text.split(/[\n\r\u2028\u2029]/).some((line) => {
        const found = before.exec(line);
        return found !== null && after.test(line.slice(found.index + found[0].length));
      }),
  };
}

/** The first match decides. */
const RULES: readonly (readonly [HumanErrorKind, Pick<RegExp, 'test'>])[] = [
  ['sessionNeedsRepair', /E_GUARD_MARKER_UNAVAILABLE|审计恢复状态未能写入/i],
  ['contentBlocked', /E_CONTENT_BLOCKED|内容安全审计拦截|content_blocked|guard_blocked/i],
  ['tenantPoolExhausted', POOL_EXHAUSTED],
  ['tenantSeatExpired', /tenant_entitlement_inactive/i],
  ['tenantDisabled', /tenant_member_suspended|tenant_inactive\b/i],
  ['quota', /quota|insufficient[_ ]?(balance|credit|funds)|余额不足|额度(用完|不足)|402\b|billing/i],
  [
    'network',
    /disconnected|unexpected eof|stream read error|network|ECONNRESET|ECONNREFUSED|ETIMEDOUT|ENOTFOUND|socket hang up|fetch failed|connection (reset|refused|closed)|网络/i,
  ],
  [
    'modelUnavailable',
    /E_EXECUTOR|explicitly requested but (was not found|no profile matched)|unknown profile|not in this edition|NotSignedIn|Retired|MissingCredential/i,
  ],
  ['modelUnavailable', onOneLine(/profile /i, / not found/i)],
  ['modelUnavailable', onOneLine(/model /i, / not (found|available)/i)],
  ['modelUnavailable', onOneLine(/模型/, /不可用/)],
  ['stillRunning', /did not complete within|still_running|timed? ?out|超时|还在做/i],
  ['invalidImage', /图片无效|invalid image|image bytes do not match|could not process image|empty image/i],
  ['permission', /permission denied|not permitted|EACCES|EPERM|权限/i],
  ['dreamFailed', /dream|llm-wiki|记忆整理/i],
  ['toolFailed', /tool (failed|error)|工具(调用)?失败/i],
];

const RAW_DETAILS = [
  /[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}/i,
  /session_history|\bE_[A-Z_]{3,}\b|\[Task (Failed|Complete|Blocked)\]/,
];

export function classifyHumanError(text?: string | null): HumanErrorKind {
  return RULES.find(([, pattern]) => pattern.test(text ?? ''))?.[0] ?? 'failed';
}

/** For work that has ended: whatever its text says, it is not still running. */
export function classifyTerminalFailure(text?: string | null): HumanErrorKind {
  const kind = classifyHumanError(text);
  return kind === 'stillRunning' ? 'failed' : kind;
}

/** The server's own sentence about a team's exhausted pool, which also says when it fills again. */
export function tenantPoolExhaustedText(text?: string | null): string | null {
  if (!text || !POOL_EXHAUSTED.test(text)) return null;
  return errorFieldOf(text) ?? /团队订阅额度暂时用完了[^\n\r"]*/.exec(text)?.[0].trim() ?? null;
}

export function containsRawDetail(text: string): boolean {
  return RAW_DETAILS.some((pattern) => pattern.test(text));
}

export function headlineFor(kind: HumanErrorKind, title?: string | null): string {
  const reason = t(`humanError.${kind}`);
  if (!title) return reason;
  return kind === 'failed'
    ? t('humanError.headlineFailed', { title })
    : t('humanError.headline', { title, reason });
}

function errorFieldOf(text: string): string | null {
  for (const [object] of text.matchAll(/\{[^{}]*\}/g)) {
    const written = /"error"\s*:\s*("(?:[^"\\]|\\.)*")/.exec(object)?.[1];
    if (written === undefined) continue;
    try {
      return JSON.parse(written) || null;
    } catch {
      // A broken escape: the sentence may still be elsewhere in the text.
      return null;
    }
  }
  return null;
}
