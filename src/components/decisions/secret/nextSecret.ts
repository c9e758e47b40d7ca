/**
 * Leads the keyboard from a secret that is sent to the next one that waits in the conversation. In the composer, which has the
 * focus after other answers, the next secret would be typed for everyone to read.
 */
import { type RefObject, useEffect } from 'react';
import type { TextInput } from 'react-native';
import type { SecretPrompt } from '@/attention/secretPrompt';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { lastInputModality } from '@/hooks/useFocusVisible';

let sent: SecretPrompt | null = null;

export function noteSentSecret(prompt: SecretPrompt): void {
  sent = prompt;
}

/** Whether another secret follows the one that was just sent in the conversation. */
export function isSecretNext(sessionId: string): boolean {
  if (sent?.sessionId !== sessionId) return false;
  const isNext = secretPromptStore
    .getState()
    .prompts.some((prompt) => prompt.sessionId === sessionId && prompt.id !== sent?.id);
  if (!isNext) sent = null;
  return isNext;
}

/** Focuses the field when it appears after another secret, unless the user types elsewhere by then. */
export function useFocusFromSecret(
  { id, sessionId }: SecretPrompt,
  field: RefObject<TextInput | null>,
): void {
  useEffect(() => {
    if (!sent || sent.id === id) return;
    const isNext = sent.sessionId === sessionId && lastInputModality() === 'keyboard';
    sent = null;
    if (isNext && !document.activeElement?.matches('input, textarea')) field.current?.focus();
  }, [id, sessionId, field]);
}
