/** A machine refuses to work when its default model can't be used: how such a refusal is read and shown. */
import { t } from '@/text';
import { isJsonObject, parseJson } from '@/utils/json';

const DEFAULT_MODEL_INVALID_KIND = 'defaultModelInvalid';
const DEFAULT_MODEL_INVALID_REASONS = [
  'retired',
  'catalogUnavailable',
  'notSignedIn',
  'missingCredential',
] as const;

type DefaultModelInvalidReason = (typeof DEFAULT_MODEL_INVALID_REASONS)[number];

export type DefaultModelInvalidDetail = {
  kind: typeof DEFAULT_MODEL_INVALID_KIND;
  profileId: string;
  profileName: string | null;
  reason: DefaultModelInvalidReason;
};

/** A machine's default model, and whether the machine can use it. */
export type StoredDefaultModel = { id: string; valid: boolean; reason: string | null; name: string | null };

/** What a machine reports of its default beside its profiles; older machines name only the id. */
export type DefaultProfileReport = {
  defaultProfileId?: string;
  defaultProfileStatus?: {
    id?: string;
    valid?: boolean;
    reason?: string | null;
    name?: string | null;
  };
};

export function storedDefaultModel({
  defaultProfileId,
  defaultProfileStatus: status,
}: DefaultProfileReport): StoredDefaultModel | null {
  if (status?.id !== undefined) {
    const { id, valid, reason = null, name = null } = status;
    return { id, valid: valid !== false && reason === null, reason, name };
  }
  return defaultProfileId ? { id: defaultProfileId, valid: true, reason: null, name: null } : null;
}

/** Reads a machine's answer or error; null when it is about anything else. */
export function parseDefaultModelInvalidError(value: unknown): DefaultModelInvalidDetail | null {
  if (!isJsonObject(value)) return null;
  if (typeof value.errorKind === 'string' && value.errorKind !== DEFAULT_MODEL_INVALID_KIND) return null;
  const params = parsedText(value.errorParams ?? value.error);
  if (!isJsonObject(params) || params.kind !== DEFAULT_MODEL_INVALID_KIND) return null;
  const { profileId, profileName } = params;
  const reason = knownReason(params.reason);
  if (typeof profileId !== 'string' || !reason) return null;
  return {
    kind: DEFAULT_MODEL_INVALID_KIND,
    profileId,
    profileName: typeof profileName === 'string' ? profileName : null,
    reason,
  };
}

/** Takes the detail of a refusal, or a machine's stored default. A reason that is not known has no text. */
export function defaultModelInvalidMessage(model: {
  profileId?: string | null;
  id?: string | null;
  profileName?: string | null;
  name?: string | null;
  reason?: string | null;
}): string | undefined {
  const id = model.profileId ?? model.id ?? '';
  const name = (model.profileName ?? model.name) || id;
  const reason = knownReason(model.reason);
  if (!reason) return undefined;
  const text = reason === 'retired' && isRetiredAutoGearId(id) ? 'autoRetired' : reason;
  return t(`profiles.defaultModelInvalid.${text}`, { name });
}

/** A machine refused to start a session. The message can be shown to the user. */
export class DefaultModelInvalidSessionError extends Error {
  override name = 'DefaultModelInvalidSessionError';

  constructor(readonly detail: DefaultModelInvalidDetail) {
    super(defaultModelInvalidMessage(detail));
  }
}

/** Ids of the automatic model choice, which is no longer offered. */
export function isRetiredAutoGearId(id: string): boolean {
  return id === 'proxy-auto' || id.startsWith('proxy-auto:');
}

function knownReason(value: unknown): DefaultModelInvalidReason | undefined {
  return DEFAULT_MODEL_INVALID_REASONS.find((reason) => reason === value);
}

function parsedText(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  return parseJson(value) ?? null;
}
