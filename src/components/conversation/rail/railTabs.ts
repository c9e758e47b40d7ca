/** The rail's titles for the tabs of its conversation's browser pane. */
import { isNorvoNewTabUrl, isPluginPageUrl } from '@/sync/browserPane/panePages';
import { confirmedTabs, isThreadTab, type PaneTabRow } from '@/sync/browserPane/paneTabs';
import { railWebTabs } from '@/sync/personas/threadViews';
import { parseUrl } from '@/sync/server/endpointPolicy';
import { t } from '@/text';

/** Returns the pane's tabs in their order. */
export function railWebRows(
  tabs: readonly PaneTabRow[] | undefined,
  wobbaSurface: boolean,
): readonly PaneTabRow[] {
  const pages = confirmedTabs(tabs).sort((a, b) => a.order - b.order);
  return railWebTabs(pages, wobbaSurface, isNewTab);
}

export function browserTabTitle(tab: Pick<PaneTabRow, 'kind' | 'url' | 'title'>): string {
  const { url, title = '' } = tab;
  const name = title.trim();
  if (name && name !== url) return name;
  if (isNewTab(url)) return t('sessionRail.newTab');
  if (isThreadTab(tab)) return t('i18nOther.sidebarChat');
  if (isPluginPageUrl(url)) return t('i18nOther.pluginPage');
  return hostOf(parseUrl(url)) || url;
}

/** The URL as people write it. Empty for the app's own pages. */
export function browserTabDetail(tab: Pick<PaneTabRow, 'kind' | 'url'>): string {
  const { url } = tab;
  if (isNewTab(url) || isThreadTab(tab) || isPluginPageUrl(url)) return '';
  const page = parseUrl(url);
  const address = page ? `${hostOf(page)}${page.pathname}${page.search}` : url.replace(/^https?:\/\//, '');
  return address.replace(/\/$/, '');
}

function isNewTab(url: string): boolean {
  return isNorvoNewTabUrl(url) || url === 'chrome://newtab';
}

function hostOf(page: URL | null): string {
  return page?.hostname.replace(/^www\./, '') ?? '';
}
