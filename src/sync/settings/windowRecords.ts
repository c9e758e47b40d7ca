/**
 * The account's records that the desktop app's windows share with its native parts, under names that these know. They end
 * with the account like those of the default store.
 */
import { windowStorage } from '@/platform/windowStorage';
import { createListeners } from '@/utils/listeners';
import { mayWriteRecords } from './recordsOwner';

/** The records of the browser panes. */
export const PANE_STORAGE_KEYS = {
  panes: 'norvo.cefBrowserPane.v1',
  userOpened: 'norvo.paneUserOpened.v1',
  omniboxHistory: 'norvo.cefOmniboxHistory.v1',
  omniboxTabs: 'norvo.cefOmniboxTabs',
  presentationHint: 'norvo.panePresentation.hint.v4',
  theme: 'norvo.cefTheme',
  omniboxQuery: 'norvo.omniboxQuery',
  omniboxSelection: 'norvo.omniboxSel',
  omniboxNavigation: 'norvo.omniboxNav',
} as const;

const clearings = createListeners('cleared window records');

/** Notifies those who also keep such a record in memory. */
export const onWindowRecordsCleared = clearings.subscribe;

export function writeWindowRecord(key: string, text: string): void {
  if (mayWriteRecords()) windowStorage.write(key, text);
}

export function clearWindowRecords(): void {
  for (const key of Object.values(PANE_STORAGE_KEYS)) windowStorage.remove(key);
  clearings.emit();
}
