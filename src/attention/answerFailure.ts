import { machineFailureText } from '@/sync/socket/machineOffline';
import { t } from '@/text';
import { isRequestGoneError } from './cardProtocol';

/** What the user reads beside the buttons when an agent did not get their answer. */
export function answerFailureText(error: unknown): string {
  if (isRequestGoneError(error)) return t('i18nWobba.requestHandled');
  return t('i18nWobba.inlineChoiceFailed', { error: machineFailureText(error) });
}
