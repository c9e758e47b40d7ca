/** The questions of agents on machines without cards. */
import { createStore } from 'zustand';
import { rpcCall } from '@/rpc/client';
import { log } from '@/utils/debugLog';
import { errorText } from '@/utils/errorText';
import { dockTarget } from './cardProtocol';

export type UserQuestion = { id: string; machineId: string | null; sessionId: string | null };

/** STAND-IN: no machine is asked for its questions yet, so that there are none to show or answer. */
export const userQuestionStore = createStore<{ questions: readonly UserQuestion[] }>(() => ({
  questions: [],
}));

/** Never fails: the question is gone from the app either way. */
export async function dismissUserQuestion(
  { id, machineId }: UserQuestion,
  reason: string | null,
  reply?: string,
): Promise<void> {
  userQuestionStore.setState(({ questions }) => ({ questions: questions.filter((held) => held.id !== id) }));
  try {
    const params = { questionId: id, reason, ...(reply && { reply }) };
    await rpcCall('user-question-dismiss', params, dockTarget(machineId));
  } catch (error) {
    log.log(`[user-question] dismiss failed: ${errorText(error)}`);
  }
}
