/** Decides which icons and colours of connectors may show, since plugins and public lists choose them. */
import { Platform } from 'react-native';

const IMAGE_DATA = /^data:image\//i;
/** The host may be an IPv6 address in brackets. */
const WEB_ADDRESS = /^https?:\/\/(\[[^\]]*\]|[^/:?#]+)/i;
const THIS_DEVICE = /^(?:localhost|0\.0\.0\.0|\[::1\]|127\..*)$/i;
const HEX_COLOR = /^#(?:[\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i;

/** A phone can't load an icon that a computer serves only to itself. */
export function isLoadableIconUrl(
  address: string | null | undefined,
  platform: string = Platform.OS,
): address is string {
  const url = address?.trim() ?? '';
  if (IMAGE_DATA.test(url)) return true;
  const host = WEB_ADDRESS.exec(url)?.[1];
  return !!host && (platform === 'web' || !THIS_DEVICE.test(host));
}

export function safeBrandColor(color: string | null | undefined): string | undefined {
  const trimmed = color?.trim() ?? '';
  return HEX_COLOR.test(trimmed) ? trimmed : undefined;
}
