import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { isTransientSocketFailure } from '@/utils/rpcError';
import { isRequestGoneError } from './cardProtocol';

/** What the user reads of an answer that the agent may have got; null when it certainly did not. */
export function lostAnswerText(error: unknown): string | null {
  return isTransientSocketFailure(error) ? t('i18nWobba.answerUnconfirmed') : null;
}

/** What the user reads beside the buttons when an agent did not get their answer, or may not have. */
export function answerFailureText(error: unknown): string {
  if (isRequestGoneError(error)) return t('i18nWobba.requestHandled');
  return lostAnswerText(error) ?? t('i18nWobba.inlineChoiceFailed', { error: failureWords(error) });
}
