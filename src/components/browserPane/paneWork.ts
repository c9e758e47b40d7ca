import { logPane } from '@/sync/browserPane/paneHost';
import { errorText } from '@/utils/errorText';

/**
 * Ignores failures, since the tabs themselves show them: the pane's list contains those that couldn't be opened or
 * closed.
 */
export function paneWork(work: Promise<unknown>): void {
  work.catch((error) => logPane(errorText(error), 'warn'));
}
