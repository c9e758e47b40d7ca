import { logPane } from '@/sync/browserPane/paneHost';
import { errorText } from '@/utils/errorText';

/** The tabs themselves show what failed: the pane's list has the tabs that did not open or close. */
export function paneWork(work: Promise<unknown>): void {
  work.catch((error) => logPane(errorText(error), 'warn'));
}
