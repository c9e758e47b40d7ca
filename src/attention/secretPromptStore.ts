/** The secrets that agents ask for. */
import { createStore } from 'zustand';
import { callCardMethod, dockTarget } from './cardProtocol';

export type SecretPrompt = {
  id: string;
  machineId: string | null;
  sessionId: string | null;
  /** The machine keeps the request until its secret is there, whatever the user says meanwhile. */
  durableRequest: boolean;
};

/** STAND-IN: no machine is asked for its prompts yet, so that there are none to show or answer. */
export const secretPromptStore = createStore<{ prompts: readonly SecretPrompt[] }>(() => ({ prompts: [] }));

/** Declines it, with the user's words for the agent. Fails when the machine does not hear of it. */
export async function cancelSecretPrompt(
  { id, machineId, sessionId }: SecretPrompt,
  reply?: string,
): Promise<void> {
  const params = { promptId: id, machineId, sessionId, ...(reply && { reply }) };
  await callCardMethod('secret-prompt-cancel', params, dockTarget(machineId));
  secretPromptStore.setState(({ prompts }) => ({ prompts: prompts.filter((held) => held.id !== id) }));
}
