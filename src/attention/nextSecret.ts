/**
 * Leads the keyboard from a secret that was answered to the next one that waits in the conversation. In the composer, which
 * has the focus after other answers, the next secret would be typed for everyone to read.
 */
import type { SecretPrompt } from './secretPrompt';
import { secretPromptStore } from './secretPromptStore';

/** The requests that waited beside the one answered last. Later ones must not take the focus. */
let waiting: readonly string[] = [];

export function noteAnsweredSecret({ id, sessionId }: SecretPrompt): void {
  waiting = secretPromptStore
    .getState()
    .prompts.filter((other) => other.sessionId === sessionId && other.id !== id && !other.embedded)
    .map((other) => other.id);
}

export function isSecretNext(sessionId: string): boolean {
  const { prompts } = secretPromptStore.getState();
  return prompts.some((prompt) => prompt.sessionId === sessionId && waiting.includes(prompt.id));
}

/** Returns true once, for the first of the waiting requests that shows its field. */
export function isFirstAfterSecret({ id }: SecretPrompt): boolean {
  const isNext = waiting.includes(id);
  if (isNext) waiting = [];
  return isNext;
}
