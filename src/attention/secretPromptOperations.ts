/** What the app asks the machines about the secrets that their agents wait for, and how it hands one over. */
import { type RpcTarget, rpcCall } from '@/rpc/client';
import { InvalidateSync } from '@/sync/engine/invalidateSync';
import type { RpcParams } from '@/sync/socket/localHost';
import { sealSecretText } from '@/sync/vault/secureInput';
import { PresentationFailure } from '@/text/presentationFailure';
import { errorText } from '@/utils/errorText';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { isMissingMethodError, isTransientSocketFailure, refusalError } from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';
import { isOfMachine, listedMachines, resolveAnswerTarget } from './answerTarget';
import { fetchDecisionCard } from './cardOperations';
import { type DecisionCardStatus, parseDecisionCard } from './decisionCard';
import {
  parseSecretPrompt,
  parseSecretPromptPreflight,
  pruneExpired,
  type SecretPrompt,
  type SecretPromptPreflight,
  type SecretPromptPreflightState,
} from './secretPrompt';
import { secretPromptStore } from './secretPromptStore';

/** The connection was lost before the machine said whether it took the value. */
export class UnconfirmedSecret extends Error {
  override name = 'UnconfirmedSecret';
}

const NEEDS_OWNER = /requires authenticated (?:target-host )?local owner IPC/i;

const promptState = secretPromptStore.getState;
/** Prompts that were answered since the app was started: their cards must not ask again when they are mounted anew. */
const submitted = new Set<string>();

/** Lists the open prompts of all machines. The known prompts of a machine that can't be reached stay. */
export async function refreshSecretPrompts(): Promise<void> {
  promptState().prune(Date.now());
  const machines = listedMachines(promptState().routing);
  await Promise.all(machines.map(({ target, machineId }) => listSecretPrompts(target, machineId)));
}

async function listSecretPrompts(target: RpcTarget, machineId: string | null): Promise<void> {
  const before = promptState();
  try {
    const { prompts: rows = [] } = asJsonObject(await callPromptMethod('secret-prompt-list', {}, target));
    if (!Array.isArray(rows)) throw new Error('Invalid secret-prompt-list response');
    // Another machine was chosen meanwhile, which lists everything again.
    if (promptState().routing.listTarget !== before.routing.listTarget) return;
    const now = Date.now();
    const prompts = rows
      .flatMap((row) => parseSecretPrompt(row, now) ?? [])
      .filter((prompt) => isOfMachine(prompt, machineId));
    promptState().setPrompts(pruneExpired(prompts, now), machineId, before);
  } catch (error) {
    // Older machines have no such prompts, which is no fault.
    if (!isMissingMethodError(error)) frontendLog(`[secret-prompt] list failed: ${errorText(error)}`, 'warn');
    // Prompts may wait there. They are listed again when the connection is back.
    if (isTransientSocketFailure(error)) return;
  }
  if (machineId) promptState().noteListed(machineId);
}

/** However many cards change during one refresh, one more follows. */
export const secretListRefresh = new InvalidateSync(refreshSecretPrompts);

/** The prompt turned out to be settled elsewhere, and others may be too. */
export function dropHandledPrompt(promptId: string): void {
  if (!promptState().prompts.some(({ id }) => id === promptId)) return;
  promptState().forget(promptId);
  secretListRefresh.invalidate();
}

/**
 * Seals the value to a one-time key of the machine. If this fails, the prompt stays and can be answered again; after an
 * `UnconfirmedSecret` the machine may have received the value nevertheless.
 */
export async function answerSecretPrompt(prompt: SecretPrompt, value: string): Promise<void> {
  const target = targetOf(prompt);
  const place = placeOf(prompt);
  const begun = asJsonObject(await callPromptMethod('secret-prompt-begin', place, target));
  const { challengeId, publicKey } = begun;
  if (typeof challengeId !== 'string' || typeof publicKey !== 'string' || !challengeId || !publicKey) {
    throw new PresentationFailure('i18nFinal.secureHandshakeFailed');
  }
  const sealed = await sealSecretText(value, publicKey);
  try {
    await callPromptMethod('secret-prompt-submit', { ...place, challengeId, sealed }, target);
  } catch (error) {
    throw isTransientSocketFailure(error) ? new UnconfirmedSecret(errorText(error)) : error;
  }
  submitted.add(submissionKey(prompt));
  promptState().forget(prompt.id);
}

export function wasSecretPromptSubmitted(prompt: SecretPrompt): boolean {
  return submitted.has(submissionKey(prompt));
}

/** Declines the prompt, with the user's words for the agent. Fails when the request doesn't reach the machine. */
export async function cancelSecretPrompt(prompt: SecretPrompt, reply?: string): Promise<void> {
  const params = { ...placeOf(prompt), ...(reply && { reply }) };
  await callPromptMethod('secret-prompt-cancel', params, targetOf(prompt));
  promptState().forget(prompt.id);
}

/** Whether the machine could take the secret now. */
export async function preflightSecretPromptDetail(
  prompt: SecretPrompt,
  initialize = false,
): Promise<SecretPromptPreflight> {
  const params = { ...placeOf(prompt), initialize };
  const answer = await callPromptMethod('secret-prompt-preflight', params, targetOf(prompt));
  const preflight = parseSecretPromptPreflight(answer, prompt);
  if (!preflight) throw new PresentationFailure('i18nFinal.secureContextMismatch');
  return preflight;
}

export async function preflightSecretPrompt(
  prompt: SecretPrompt,
  initialize = false,
): Promise<SecretPromptPreflightState> {
  return (await preflightSecretPromptDetail(prompt, initialize)).state;
}

/** How the card behind the prompt was settled; null while it waits, or when there is none. */
export async function settledStatusOf(prompt: SecretPrompt): Promise<DecisionCardStatus | null> {
  const card = parseDecisionCard(await fetchDecisionCard(prompt.id, targetOf(prompt)));
  const isBehindPrompt =
    card?.id === prompt.id &&
    card.sourceMachineId === prompt.machineId &&
    card.sessionId === prompt.sessionId;
  return isBehindPrompt && card.status !== 'pending' ? card.status : null;
}

export async function isSecretPromptProcessed(prompt: SecretPrompt): Promise<boolean> {
  return (await settledStatusOf(prompt)) !== null;
}

async function callPromptMethod(method: string, params: RpcParams, target: RpcTarget): Promise<unknown> {
  return unwrap(await rpcCall(method, params, target));
}

function unwrap(answer: unknown): unknown {
  if (!isJsonObject(answer) || !('success' in answer)) return answer;
  const { success, data, error } = answer;
  if (success !== false) return data;
  if (typeof error !== 'string' || !error) throw new PresentationFailure('i18nFinal.secureInputFailed');
  throw NEEDS_OWNER.test(error)
    ? new PresentationFailure('i18nFinal.secureRemoteUnavailable')
    : refusalError(error);
}

function targetOf({ machineId }: SecretPrompt): RpcTarget {
  return resolveAnswerTarget({ ...promptState().routing, promptMachineId: machineId });
}

function placeOf({ id: promptId, machineId, sessionId }: SecretPrompt) {
  return { promptId, machineId, sessionId };
}

function submissionKey({ machineId, sessionId, id }: SecretPrompt): string {
  return JSON.stringify([machineId, sessionId, id]);
}
