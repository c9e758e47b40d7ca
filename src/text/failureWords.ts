import { failureText } from '@/utils/errorText';
import { classifyLoadError, isBareTransportMessage, isConnectionFailure } from '@/utils/loadError';
import { RpcError } from '@/utils/rpcError';
import { t } from './index';

/**
 * The text with which a screen shows a failure, alone or within a sentence. Connection failures get a text of the app,
 * since a browser's message helps no user. `Modal.alert` does so itself, with more detail.
 */
export function failureWords(failure: unknown, fallback?: string): string {
  const text = failureText(failure, fallback);
  const isCallLost = failure instanceof RpcError && isConnectionFailure(failure);
  if (!isCallLost && !isBareTransportMessage(text)) return text;
  return t(`loadError.${classifyLoadError(isCallLost ? failure : text)}`);
}
