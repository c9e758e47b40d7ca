import { webSearchOrigin } from '@/config/siteSettings';
import { CEF_BROWSER_NEW_TAB_URL } from './panePages';

const EXPLICIT_ADDRESS = /^(https?:\/\/|file:\/\/|data:|about:|chrome:|norvo-plugin:\/\/)/i;
const SEARCH_PATH = '/search?';

/** The address that is meant by what someone typed: an address, a website's name, or words to search the web for. */
export function normalizeAddressInput(text: string): string {
  const typed = text.trim();
  if (!typed) return CEF_BROWSER_NEW_TAB_URL;
  if (EXPLICIT_ADDRESS.test(typed)) return typed;
  if (typed.includes('.') && !/\s/.test(typed)) return `https://${typed}`;
  return `${webSearchOrigin}${SEARCH_PATH}q=${encodeURIComponent(typed).replaceAll('%20', '+')}`;
}

export function isWebSearch(url: string): boolean {
  return url.includes(SEARCH_PATH);
}
