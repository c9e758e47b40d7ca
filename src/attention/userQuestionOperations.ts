/** The operations on the questions that agents ask. */
import type { RpcTarget } from '@/rpc/client';
import { errorText } from '@/utils/errorText';
import { asJsonObject } from '@/utils/json';
import { isMissingMethodError } from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';
import { listedMachines, resolveAnswerTarget } from './answerTarget';
import { callCardMethod, isRequestGoneError } from './cardProtocol';
import {
  buildAnswers,
  parseUserQuestion,
  pruneExpiredQuestions,
  type UserQuestion,
  type UserQuestionDrafts,
} from './userQuestion';
import { userQuestionStore } from './userQuestionStore';

const held = userQuestionStore.getState;

/** Asks the machines for the questions that wait. What a machine that can't be asked has told stays as it was. */
export async function refreshUserQuestions(): Promise<void> {
  const machines = listedMachines(held().routing);
  await Promise.all(machines.map(({ target, machineId }) => listUserQuestions(target, machineId)));
}

async function listUserQuestions(target: RpcTarget, machineId: string | null): Promise<void> {
  const before = held();
  try {
    const answer = await callQuestionMethod('user-question-list', {}, target);
    const rows = asJsonObject(answer).questions ?? [];
    if (!Array.isArray(rows)) throw new Error('Invalid user-question-list response');
    const now = Date.now();
    const questions = rows.flatMap((row) => {
      const question = parseUserQuestion(row, now);
      // The answer goes to the machine that asks, also where it doesn't name itself.
      return question ? { ...question, machineId: question.machineId ?? machineId } : [];
    });
    held().setQuestions(pruneExpiredQuestions(questions, now), machineId, before);
  } catch (error) {
    logUnlessMissing('list', error);
  }
}

/** The question turned out to be settled elsewhere, and others may be too. */
export function dropHandledQuestion(questionId: string): void {
  if (!held().questions.some(({ id }) => id === questionId)) return;
  held().forget(questionId);
  void refreshUserQuestions();
}

/** When it fails the question stays, to be tried again. */
export async function answerUserQuestion(question: UserQuestion, drafts: UserQuestionDrafts): Promise<void> {
  const params = { questionId: question.id, answers: buildAnswers(question, drafts) };
  await callQuestionMethod('user-question-answer', params, targetOf(question));
  held().forget(question.id);
}

/** The question is gone from the app at once. When the machine doesn't hear of it, it is back, and the caller is told. */
export async function dismissUserQuestion(
  question: UserQuestion,
  reason: string | null = null,
  reply?: string,
): Promise<void> {
  const target = targetOf(question);
  held().forget(question.id);
  try {
    const params = { questionId: question.id, reason, ...(reply && { reply }) };
    await callQuestionMethod('user-question-dismiss', params, target);
  } catch (error) {
    frontendLog(`[user-question] dismiss failed: ${errorText(error)}`, 'warn');
    if (isRequestGoneError(error)) void refreshUserQuestions();
    else held().putBack(question);
    throw error;
  }
}

/** Asks the machine for more time. */
export async function holdUserQuestion(question: UserQuestion): Promise<void> {
  try {
    const params = { questionId: question.id };
    const answer = await callQuestionMethod('user-question-hold', params, targetOf(question));
    const { deadlineAt } = asJsonObject(answer);
    if (typeof deadlineAt === 'number') held().applyEvent('held', { ...question, deadlineAt });
  } catch (error) {
    logUnlessMissing('hold', error);
  }
}

function callQuestionMethod(method: string, params: Record<string, unknown>, target: RpcTarget) {
  return callCardMethod(method, params, target, 'question failed');
}

function targetOf({ machineId }: UserQuestion): RpcTarget {
  return resolveAnswerTarget({ ...held().routing, promptMachineId: machineId });
}

/** Older machines have no such questions, which is no fault. */
function logUnlessMissing(operation: string, error: unknown): void {
  if (!isMissingMethodError(error))
    frontendLog(`[user-question] ${operation} failed: ${errorText(error)}`, 'warn');
}
