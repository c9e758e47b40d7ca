import { failureText } from '@/utils/errorText';
import { classifyLoadError, isBareTransportMessage } from '@/utils/loadError';
import { t } from './index';

/**
 * What a screen says of a failure, in a place of its own or within a sentence: of one on the way to a machine or the
 * server in the app's words, since a browser's tell a person little. `Modal.alert` does so itself, and says more.
 */
export function failureWords(failure: unknown, fallback?: string): string {
  const text = failureText(failure, fallback);
  return isBareTransportMessage(text) ? t(`loadError.${classifyLoadError(text)}`) : text;
}
