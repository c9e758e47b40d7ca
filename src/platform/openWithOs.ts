import { Linking } from 'react-native';
import { insideDesktopHost, invokeDesktopHost } from './desktopHost';

/** Hands an address to the operating system. Fails when nothing there can open it. */
export async function openWithOs(url: string): Promise<void> {
  if (insideDesktopHost()) await invokeDesktopHost('open_url', { url });
  else await Linking.openURL(url);
}
