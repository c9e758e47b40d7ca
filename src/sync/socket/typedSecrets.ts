/**
 * Finds the secrets that a call carries in plain text and blanks them in its outcome: machines and vendors quote what they
 * refuse, and a refusal is shown and logged.
 */
import { isJsonObject } from '@/utils/json';

const SECRET_FIELD = /^(?:api_?key|pass(?:word|phrase)|secret|(?:access_?|refresh_?)?token|credential)$/i;
/** Settings with which a program is started or called. They may contain keys under any name. */
const SETTINGS_FIELD = /^(?:env|headers)$/i;
/** A reference to a secret in a vault reveals nothing. */
const REFERENCE = /^secret:\/\//;
/** Shorter texts also occur in ordinary words. */
const MIN_LENGTH = 6;
const MAX_DEPTH = 4;
const REPLACEMENT = '[REDACTED]';

export function typedSecretsIn(params: unknown, isSecret = false, depth = 0): string[] {
  if (typeof params === 'string') {
    const text = params.trim();
    return isSecret && text.length >= MIN_LENGTH && !REFERENCE.test(text) ? [text] : [];
  }
  if (depth > MAX_DEPTH) return [];
  if (Array.isArray(params)) return params.flatMap((item) => typedSecretsIn(item, isSecret, depth + 1));
  if (!isJsonObject(params)) return [];
  return Object.entries(params).flatMap(([name, field]) =>
    typedSecretsIn(field, isSecret || SECRET_FIELD.test(name) || SETTINGS_FIELD.test(name), depth + 1),
  );
}

/** Changes an error in place, so that it keeps its class. */
export function failureWithoutSecrets(failure: unknown, secrets: readonly string[]): unknown {
  if (secrets.length === 0) return failure;
  if (!(failure instanceof Error)) return typeof failure === 'string' ? blanked(failure, secrets) : failure;
  failure.message = blanked(failure.message, secrets);
  if (failure.stack) failure.stack = blanked(failure.stack, secrets);
  return failure;
}

/** A machine explains a refusal in one of these two fields. */
export function answerWithoutSecrets<Answer>(answer: Answer, secrets: readonly string[]): Answer {
  if (secrets.length === 0 || !isJsonObject(answer)) return answer;
  const { error, message } = answer;
  return {
    ...answer,
    ...(typeof error === 'string' && { error: blanked(error, secrets) }),
    ...(typeof message === 'string' && { message: blanked(message, secrets) }),
  };
}

function blanked(text: string, secrets: readonly string[]): string {
  return secrets.reduce((rest, secret) => rest.replaceAll(secret, REPLACEMENT), text);
}
