/** What the list of skills says besides its skills: how the organisation's arrive, and which could not be read. */
import type { TextKey } from '@/text';
import type { EnterpriseSkillsStatus, SkillList, SkillLoadError } from '../ops/skills';

/**
 * The tone is coarser than the message: "idle" covers both a sync that never ran and one that was
 * skipped.
 */
export type EnterpriseStatusView = {
  tone: 'idle' | 'ok' | 'error';
  messageKey: TextKey;
  /** The machine's own words. */
  detail?: string;
  canSync: boolean;
  lastSuccessAt?: number | string;
  publicKeyId?: string;
};

const KEY_MISSING = 'public_key_missing';

/**
 * The key type admits undefined so that a status without an error code can be looked up as it is;
 * it finds nothing and falls to the unknown error.
 */
const ERROR_KEYS = new Map<string | undefined, TextKey>([
  [KEY_MISSING, 'skills.enterpriseErrPublicKeyMissing'],
  ['signature_invalid', 'skills.enterpriseErrSignature'],
  ['audience_mismatch', 'skills.enterpriseErrAudience'],
  ['offline', 'skills.enterpriseErrOffline'],
  ['server_error', 'skills.enterpriseErrServer'],
]);

/**
 * The order of the checks decides. A missing key outranks the last outcome, so publicKeyBaked
 * false with outcome "ok" still shows an error, and a skipped sync shows as such even when an
 * earlier one succeeded.
 */
export function enterpriseStatusView(
  status: EnterpriseSkillsStatus | null | undefined,
): EnterpriseStatusView {
  if (!status) return { tone: 'idle', messageKey: 'skills.enterpriseSyncNever', canSync: true };
  const { publicKeyBaked, publicKeyId, state = {} } = status;
  const { lastSuccessAt, lastOutcome, lastError: detail, lastErrorCode } = state;
  const known = { lastSuccessAt, publicKeyId };
  // Compared with false, because an absent flag says nothing about the key and must not block
  // syncing.
  if (publicKeyBaked === false) {
    const messageKey = 'skills.enterpriseErrPublicKeyMissing';
    return { ...known, tone: 'error', messageKey, detail, canSync: false };
  }
  if (lastOutcome === 'error') {
    const messageKey = ERROR_KEYS.get(lastErrorCode) ?? 'skills.enterpriseErrUnknown';
    // Another sync is offered after a failure unless the key is missing. An empty or unknown code
    // still allows it.
    return { ...known, tone: 'error', messageKey, detail, canSync: lastErrorCode !== KEY_MISSING };
  }
  if (lastOutcome === 'skipped') {
    return { ...known, tone: 'idle', messageKey: 'skills.enterpriseSyncLoginFirst', canSync: true };
  }
  // Either field is enough: a time of success without an outcome counts as synced.
  return lastSuccessAt || lastOutcome
    ? { ...known, tone: 'ok', messageKey: 'skills.enterpriseSyncOk', canSync: true }
    : { ...known, tone: 'idle', messageKey: 'skills.enterpriseSyncNever', canSync: true };
}

export type SkillLoadIssuesView = { total: number; rows: SkillLoadError[]; omitted: number };

/** Null when the machine could read them all. */
export function skillLoadIssuesView(
  list: Pick<SkillList, 'loadErrors' | 'loadErrorsOmitted'> | undefined,
): SkillLoadIssuesView | null {
  // Without the list of errors the result is null, whatever the omitted count says. An empty list
  // is different: with 3 omitted it gives a total of 3 and no rows.
  const rows = list?.loadErrors;
  if (!rows) return null;
  // A negative count becomes 0, so that it can't lower the total below the number of rows.
  const omitted = Math.max(0, list.loadErrorsOmitted ?? 0);
  const total = rows.length + omitted;
  return total === 0 ? null : { total, rows, omitted };
}

/**
 * An empty path is treated like an absent one.
 */
export function userSkillRoot(list: Pick<SkillList, 'userRoot'> | undefined): string | null {
  return list?.userRoot || null;
}
