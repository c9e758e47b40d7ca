import { Modal } from '@/modal/modalManager';
import { PelluError } from '@/utils/pelluError';
import { isUnansweredChange } from '@/utils/rpcError';
import { useAction } from './useAction';

/**
 * Runs one action at a time and shows its failure, in English in every language. Only a `PelluError` shows its own
 * message, and a lost answer is shown as one. Use `useAction` wherever the text of a failure can help the user.
 */
export function usePelluAction(action: () => Promise<unknown>): [busy: boolean, run: () => void] {
  const { busy, run } = useAction();
  return [busy, () => void run(action, { onFailure: showFailure })];
}

function showFailure(error: unknown, words: string): void {
  const ownWords = error instanceof PelluError ? error.message : 'Unknown error';
  Modal.alert('Error', isUnansweredChange(error) ? words : ownWords, [{ text: 'OK', style: 'cancel' }]);
}
