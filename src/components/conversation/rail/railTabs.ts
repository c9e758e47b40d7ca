/** What the rail calls the tabs of its conversation's browser pane. */
import { isCefPaneSessionUrl, isNorvoNewTabUrl } from '@/sync/browserPane/panePages';
import { confirmedTabs, type PaneTabRow } from '@/sync/browserPane/paneStore';
import { railWebTabs } from '@/sync/personas/threadViews';
import { parseUrl } from '@/sync/server/endpointPolicy';
import { t } from '@/text';

export type RailWebTab = PaneTabRow & { url: string };

const PLUGIN_PAGE = 'norvo-plugin://';

/** In the order of the pane. */
export function railWebRows(
  tabs: readonly PaneTabRow[] | undefined,
  wobbaSurface: boolean,
): readonly RailWebTab[] {
  const pages = confirmedTabs(tabs)
    .flatMap((tab) => (tab.tabId && tab.url ? [{ ...tab, url: tab.url }] : []))
    .sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
  return railWebTabs(pages, wobbaSurface, isNewTab);
}

export function browserTabTitle({ url, title = '' }: Pick<RailWebTab, 'url' | 'title'>): string {
  const name = title.trim();
  if (name && name !== url) return name;
  if (isNewTab(url)) return t('sessionRail.newTab');
  if (isCefPaneSessionUrl(url)) return t('i18nOther.sidebarChat');
  if (url.startsWith(PLUGIN_PAGE)) return t('i18nOther.pluginPage');
  return hostOf(parseUrl(url)) || url;
}

/** The address as people write it. Empty for the app's own pages. */
export function browserTabDetail({ url }: Pick<RailWebTab, 'url'>): string {
  if (isNewTab(url) || isCefPaneSessionUrl(url) || url.startsWith(PLUGIN_PAGE)) return '';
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
