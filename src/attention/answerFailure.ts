import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { isRequestGoneError } from './cardProtocol';

/** What the user reads beside the buttons when an agent did not get their answer. */
export function answerFailureText(error: unknown): string {
  if (isRequestGoneError(error)) return t('i18nWobba.requestHandled');
  return t('i18nWobba.inlineChoiceFailed', { error: failureWords(error) });
}
