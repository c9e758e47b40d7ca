/** The operations on the questions that agents ask. */
import type { RpcTarget } from '@/rpc/client';
import { errorText } from '@/utils/errorText';
import { asJsonObject } from '@/utils/json';
import { isMissingMethodError } from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';
import { isOfMachine, listedMachines, resolveAnswerTarget } from './answerTarget';
import { callCardMethod, isRequestGoneError } from './cardProtocol';
import {
  buildAnswers,
  parseUserQuestion,
  pruneExpiredQuestions,
  type UserQuestion,
  type UserQuestionDrafts,
} from './userQuestion';
import { userQuestionStore } from './userQuestionStore';

const questionState = userQuestionStore.getState;

/** Lists the open questions of all machines. The known questions of a machine that can't be reached stay. */
export async function refreshUserQuestions(): Promise<void> {
  const machines = listedMachines(questionState().routing);
  await Promise.all(machines.map(({ target, machineId }) => listUserQuestions(target, machineId)));
}

async function listUserQuestions(target: RpcTarget, machineId: string | null): Promise<void> {
  const before = questionState();
  try {
    const answer = await callQuestionMethod('user-question-list', {}, target);
    const rows = asJsonObject(answer).questions ?? [];
    if (!Array.isArray(rows)) throw new Error('Invalid user-question-list response');
    const now = Date.now();
    const questions = rows.flatMap((row) => {
      const question = parseUserQuestion(row, now);
      if (!question || !isOfMachine(question, machineId)) return [];
      // The answer goes to the machine that asks, also where it doesn't name itself.
      return { ...question, machineId: question.machineId ?? machineId };
    });
    questionState().setQuestions(pruneExpiredQuestions(questions, now), machineId, before);
  } catch (error) {
    logUnlessMissing('list', error);
  }
}

/** The question turned out to be settled elsewhere, and others may be too. */
export function dropHandledQuestion(questionId: string): void {
  if (!questionState().questions.some(({ id }) => id === questionId)) return;
  questionState().forget(questionId);
  void refreshUserQuestions();
}

/** If this fails, the question stays and can be answered again. */
export async function answerUserQuestion(question: UserQuestion, drafts: UserQuestionDrafts): Promise<void> {
  const params = { questionId: question.id, answers: buildAnswers(question, drafts) };
  await callQuestionMethod('user-question-answer', params, targetOf(question));
  questionState().forget(question.id);
}

/** Removes the question at once. If the request fails, the question returns and the promise rejects. */
export async function dismissUserQuestion(
  question: UserQuestion,
  reason: string | null = null,
  reply?: string,
): Promise<void> {
  const target = targetOf(question);
  questionState().forget(question.id);
  try {
    const params = { questionId: question.id, reason, ...(reply && { reply }) };
    await callQuestionMethod('user-question-dismiss', params, target);
  } catch (error) {
    frontendLog(`[user-question] dismiss failed: ${errorText(error)}`, 'warn');
    if (!isRequestGoneError(error)) questionState().putBack(question);
    // The machine may have dismissed it all the same.
    void refreshUserQuestions();
    throw error;
  }
}

/** Asks the machine for more time. */
export async function holdUserQuestion(question: UserQuestion): Promise<void> {
  try {
    const params = { questionId: question.id };
    const answer = await callQuestionMethod('user-question-hold', params, targetOf(question));
    const { deadlineAt } = asJsonObject(answer);
    if (typeof deadlineAt === 'number') questionState().applyEvent('held', { ...question, deadlineAt });
  } catch (error) {
    logUnlessMissing('hold', error);
  }
}

function callQuestionMethod(method: string, params: Record<string, unknown>, target: RpcTarget) {
  return callCardMethod(method, params, target, 'question failed');
}

function targetOf({ machineId }: UserQuestion): RpcTarget {
  return resolveAnswerTarget({ ...questionState().routing, promptMachineId: machineId });
}

/** Older machines have no such questions, which is no fault. */
function logUnlessMissing(operation: string, error: unknown): void {
  if (!isMissingMethodError(error))
    frontendLog(`[user-question] ${operation} failed: ${errorText(error)}`, 'warn');
}
