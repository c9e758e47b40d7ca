import type { DecisionCard } from '@/attention/decisionCard';
import { secretAttentionStore } from '@/attention/secretAttentionStore';
import { secretRequestFor } from '@/attention/secretPrompt';
import { interactHref } from '@/sync/personas/pushOpen';

/** Opens the page of a pending card. For a secret, its field takes the focus there. */
export function openCardPage(navigator: { push(route: string): void }, card: DecisionCard): void {
  const { id, kind, sourceMachineId } = card;
  const route = interactHref(sourceMachineId, id);
  if (!route) return;
  const prompt = kind === 'secret' ? secretRequestFor(card, []) : null;
  if (prompt) {
    secretAttentionStore
      .getState()
      .requestFocus({ machineId: sourceMachineId, requestId: id, promptId: prompt.id });
  }
  navigator.push(route);
}
