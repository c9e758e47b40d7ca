/*
 * Draws a small site icon for a tab from a favicon service, and a globe when there is no web page
 * to ask about or the picture can't be loaded.
 */
import { useState } from 'react';
import { type ColorValue, Image } from 'react-native';
import { Icon } from '@/components/ui/icons/Icon';
import { faviconServiceOrigin } from '@/config/siteSettings';
import { isNorvoNewTabUrl } from '@/sync/browserPane/panePages';
import { parseUrl } from '@/sync/server/endpointPolicy';

const SIZE = 14;
/** Sharp on screens with two pixels a point. */
const IMAGE_PX = 32;

export function TabFavicon({ url, color }: { url: string; color: ColorValue }) {
  const address = faviconUrl(url);
  // Holds the address that failed, not a flag, so a tab that moves to another site tries again
  // without a reset.
  const [failedAddress, setFailedAddress] = useState<string | null>(null);
  if (!address || address === failedAddress) return <Icon name="globe-outline" size={SIZE} color={color} />;
  return (
    <Image
      source={{ uri: address }}
      onError={() => setFailedAddress(address)}
      style={{ width: SIZE, height: SIZE }}
    />
  );
}

function faviconUrl(url: string): string | null {
  const page = isNorvoNewTabUrl(url) ? null : parseUrl(url);
  // Other schemes, such as file:, have no site to look up and get the globe.
  if (!page || !/^https?:$/.test(page.protocol)) return null;
  return `${faviconServiceOrigin}/s2/favicons?domain=${encodeURIComponent(page.hostname)}&sz=${IMAGE_PX}`;
}
