/**
 * Shows failures of the connection and of calls that nobody has caught: a press would otherwise do nothing and say nothing.
 * In browsers, much of the code that a press needs only loads then.
 */
import { isPageOutdated } from '@/platform/pageVersion';
import { onUncaughtRejection } from '@/platform/uncaughtRejections';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { isConnectionFailure } from '@/utils/loadError';
import { RpcError } from '@/utils/rpcError';
import { showToast } from './toast/toast';

onUncaughtRejection((reason) => {
  // Everything else is a mistake of the app's, which its tests must see.
  if (!(reason instanceof RpcError) && !isConnectionFailure(reason)) return false;
  void showUnsaidFailure(reason);
  return true;
});

export async function showUnsaidFailure(failure: unknown): Promise<void> {
  // The user is offered a reload instead.
  if (await isPageOutdated()) return;
  showToast({ type: 'error', title: t('common.error'), message: failureText(failure) });
}
