import { failureText } from '@/utils/errorText';
import { classifyLoadError, isBareTransportMessage, isConnectionFailure } from '@/utils/loadError';
import { isUnansweredChange, RpcError } from '@/utils/rpcError';
import { t } from './index';

const MIB = 1_048_576;
/** How a read fails that has reached its limit. */
const TOO_LARGE = /\btoo large: .*exceeds the (\d+) byte cap$/;

/**
 * The text with which a screen shows a failure, alone or within a sentence. Connection failures get a text of the app,
 * since a browser's message helps no user. `Modal.alert` does so itself, with more detail.
 */
export function failureWords(failure: unknown, fallback?: string): string {
  if (isUnansweredChange(failure)) return t('i18nSettings.outcomeUnknownHint');
  const text = failureText(failure, fallback);
  const [, maxBytes] = TOO_LARGE.exec(text) ?? [];
  if (maxBytes) return t('files.fileTooLargeToDownload', { limitMb: Math.floor(Number(maxBytes) / MIB) });
  const isCallLost = failure instanceof RpcError && isConnectionFailure(failure);
  if (!isCallLost && !isBareTransportMessage(text)) return text;
  return t(`loadError.${classifyLoadError(isCallLost ? failure : text)}`);
}

/**
 * The title and the text for a message about a change that may have been made, or null for every other message. What the
 * caller says of it, such as "Could not delete", may be untrue.
 */
export function outcomeUnknownWords(message: string | undefined): { title: string; message: string } | null {
  const hint = t('i18nSettings.outcomeUnknownHint');
  const isUnknown = !!message && (isUnansweredChange(message) || (hint !== '' && message.includes(hint)));
  return isUnknown ? { title: t('i18nSettings.outcomeUnknown'), message: hint } : null;
}
