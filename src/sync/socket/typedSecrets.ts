/**
 * Finds the secrets that a call carries in plain text and blanks them in its outcome: machines and vendors quote what they
 * refuse, and a refusal is shown and logged.
 */
import { isJsonObject } from '@/utils/json';

const SECRET_FIELD = /^(?:api_?key|pass(?:word|phrase)|secret|(?:access_?|refresh_?)?token|credential)$/i;
/** Settings with which a program is started or called. They may contain keys under any name. */
const SETTINGS_FIELD = /^(?:env|headers)$/i;
/** What is run or called. Few of its words are secrets, and without the others a refusal would say nothing. */
const CALL_FIELD = /^(?:args|command|url)$/i;
const SECRET_NAME = '(?:key|token|secret|pass(?:word|wd|phrase)?|pwd|credentials?)';
const SECRET_WORDS = [
  new RegExp(String.raw`(?:^|\s)--?[\w-]*${SECRET_NAME}\s+(?!-)(\S+)`, 'gi'),
  new RegExp(String.raw`${SECRET_NAME}["']?[=:]\s*(?!//)([^\s&;]+)`, 'gi'),
  /\b(?:bearer|basic)\s+(\S+)/gi,
  // The password before an address's host.
  /:\/\/[^\s/:@]*:([^\s/@]+)@/g,
  // Keys by their prefix, or by a mixture of letters and digits that few ordinary words have.
  /\b((?:[srp]k|gh[a-z]|github_pat|glpat|xox[a-z]|hf|npm)[-_][\w-]{8,})/g,
  /\b((?=\w*[a-z])(?=\w*[A-Z])(?=\w*\d)\w{20,})/g,
];
const CALL_MAX_CHARS = 10_000;
/** A reference to a secret in a vault or in a variable reveals nothing. */
const REFERENCE = /^(?:secret:\/\/|\$)/;
/** Shorter texts also occur in ordinary words. */
const MIN_LENGTH = 6;
const MAX_DEPTH = 4;
const REPLACEMENT = '[REDACTED]';

export function typedSecretsIn(params: unknown, isSecret = false, depth = 0): string[] {
  if (typeof params === 'string') return isSecret ? [params.trim()].filter(isTelling) : [];
  if (depth > MAX_DEPTH) return [];
  if (Array.isArray(params)) return params.flatMap((item) => typedSecretsIn(item, isSecret, depth + 1));
  if (!isJsonObject(params)) return [];
  return Object.entries(params).flatMap(([name, field]) => [
    ...(CALL_FIELD.test(name) ? secretWordsOf(field) : []),
    ...typedSecretsIn(field, isSecret || SECRET_FIELD.test(name) || SETTINGS_FIELD.test(name), depth + 1),
  ]);
}

/** @param call a line, or a list of its words */
function secretWordsOf(call: unknown): string[] {
  const words = (Array.isArray(call) ? call : [call]).filter((word) => typeof word === 'string');
  const line = words.join(' ').slice(0, CALL_MAX_CHARS);
  return SECRET_WORDS.flatMap((pattern) =>
    Array.from(line.matchAll(pattern), ([, word = '']) => word.replace(/^["']|["']$/g, '')).filter(isTelling),
  );
}

function isTelling(secret: string): boolean {
  return secret.length >= MIN_LENGTH && !REFERENCE.test(secret);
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
