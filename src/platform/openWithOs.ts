import { Linking } from 'react-native';
import { parseUrl } from '@/sync/server/endpointPolicy';
import { insideDesktopHost, invokeDesktopHost } from './desktopHost';

/** A browser would run these in a page of the app's own. */
const SCRIPT_PROTOCOLS: ReadonlySet<string> = new Set(['javascript:', 'vbscript:', 'data:', 'blob:']);

/** Hands an address to the operating system. Fails when nothing there can open it. */
export async function openWithOs(url: string): Promise<void> {
  if (insideDesktopHost()) await invokeDesktopHost('open_url', { url });
  else if (SCRIPT_PROTOCOLS.has(parseUrl(url)?.protocol ?? '')) throw new Error('Not an address to open');
  else await Linking.openURL(url);
}
