import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

/** The tabs themselves show what failed: the pane's list has the tabs that did not open or close. */
export function paneWork(work: Promise<unknown>): void {
  work.catch((error) => frontendLog(`[browser-metal-pane] ${errorText(error)}`, 'warn'));
}
