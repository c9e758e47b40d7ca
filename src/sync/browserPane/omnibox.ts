/**
 * What the address bar of the browser pane suggests. The list itself is the desktop host's, since it lies over the pane's
 * page: it reads what is typed from the storage that all windows share.
 */
import { z } from 'zod';
import { windowStorage } from '@/platform/windowStorage';
import { t } from '@/text';
import { parseJson } from '@/utils/json';
import { optionalNumber, optionalText, readRows } from '@/utils/lenient';
import { isTauri } from '@/utils/tauri';
import { onWindowRecordsCleared, PANE_STORAGE_KEYS, writeWindowRecord } from '../settings/windowRecords';
import { isWebSearch, normalizeAddressInput } from './addressInput';
import { type HostRect, paneHost } from './paneHost';
import { isNorvoNewTabUrl } from './panePages';
import { getCefBrowserPaneState } from './paneStore';
import { suggestedPages, titledPage } from './paneTabs';

export type OmniboxSuggestion = { title: string; url: string };

const SUGGESTIONS_MAX = 6;
const HISTORY_MAX = 200;

const VisitSchema = z.object({ url: z.string().min(1), title: optionalText, at: optionalNumber });
type Visit = z.output<typeof VisitSchema>;

/** Newest first. Undefined until somebody types. */
let history: readonly Visit[] | undefined;

onWindowRecordsCleared(() => {
  history = undefined;
});

function visits(): readonly Visit[] {
  history ??= readRows(parseJson(windowStorage.read(PANE_STORAGE_KEYS.omniboxHistory)), VisitSchema);
  return history;
}

/** Open tabs first, then what was visited, then the typed text itself as an address or a search. */
export function buildOmniboxSuggestions(text: string, sessionId?: string): OmniboxSuggestion[] {
  const typed = text.trim();
  if (!typed) return [];
  const found = new Map<string, OmniboxSuggestion>();
  const add = (title: string, url: string) => {
    if (url && !found.has(url)) found.set(url, { title, url });
  };
  const needle = typed.toLowerCase();
  const addMatching = (pages: readonly OmniboxSuggestion[]) => {
    for (const { title, url } of pages) {
      if (found.size === SUGGESTIONS_MAX) return;
      if (title.toLowerCase().includes(needle) || url.toLowerCase().includes(needle)) add(title, url);
    }
  };
  const { tabs, history } = omniboxSnapshot(sessionId);
  addMatching(tabs);
  addMatching(history);

  const isAddress = !/\s/.test(typed) && /:\/\/|\./.test(typed);
  if (isAddress) {
    const target = typed.replace(/^https?:\/\//i, '');
    add(t('i18nFinal.navigateTo', { target }), typed.includes('://') ? typed : `https://${typed}`);
  }
  const url = normalizeAddressInput(typed);
  add(t(isWebSearch(url) ? 'i18nFinal.searchFor' : 'i18nFinal.navigateTo', { target: typed }), url);
  return [...found.values()].slice(0, SUGGESTIONS_MAX);
}

/** All pages that can be suggested: those in the conversation's tabs, and those that were visited. */
function omniboxSnapshot(sessionId?: string): {
  tabs: OmniboxSuggestion[];
  history: OmniboxSuggestion[];
} {
  const pane = sessionId ? getCefBrowserPaneState().bySessionId.get(sessionId) : undefined;
  return { tabs: suggestedPages(pane?.tabs), history: visits().map(titledPage) };
}

/** Remembers what someone went to, as they typed it. */
export function recordOmniboxHistory(entered: string, title?: string): void {
  const url = entered.trim();
  if (isNorvoNewTabUrl(url) || /^(about|data):/i.test(url)) return;
  const sameAs = (other: string) => other.replace(/\/+$/, '').toLowerCase();
  const visit = { url, title: title?.trim() || undefined, at: Date.now() };
  const others = visits().filter((other) => sameAs(other.url) !== sameAs(url));
  history = [visit, ...others].slice(0, HISTORY_MAX);
  writeWindowRecord(PANE_STORAGE_KEYS.omniboxHistory, JSON.stringify(history));
}

/** What the host's list shows; the index is -1 while none is selected. */
export function setOmniboxQueryState(query: string, selectedIndex: number): void {
  writeWindowRecord(PANE_STORAGE_KEYS.omniboxQuery, query);
  writeWindowRecord(PANE_STORAGE_KEYS.omniboxSelection, String(selectedIndex));
}

/** Places the list, by physical pixels. A host without one changes nothing. */
export async function showOmniboxDropdown(rect: HostRect): Promise<void> {
  if (isTauri()) await paneHost.showOmnibox(rect).catch(() => {});
}

export async function hideOmniboxDropdown(): Promise<void> {
  if (isTauri()) await paneHost.hideOmnibox().catch(() => {});
}
