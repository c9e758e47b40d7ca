import { PRODUCT_NAME } from '@/config/branding';
import { insideDesktopHost } from './desktopHost';

/** The first that the browser claims to be counts: most also claim to be those that follow. */
const BROWSERS = [
  ['Edg', 'Edge'],
  ['OPR/', 'Opera'],
  ['Firefox/', 'Firefox'],
  ['Chrome/', 'Chrome'],
  ['Safari/', 'Safari'],
] as const;

const SYSTEMS = [
  ['Windows', 'Windows'],
  ['Android', 'Android'],
  ['iPhone', 'iPhone'],
  ['iPad', 'iPad'],
  ['Mac OS', 'macOS'],
  ['Linux', 'Linux'],
] as const;

/** What the user calls this device. A page isn't told, and names its browser and the system. */
export function deviceName(): string {
  const userAgent = typeof navigator === 'undefined' ? '' : (navigator.userAgent ?? '');
  const named = (names: readonly (readonly [string, string])[]) =>
    names.find(([mark]) => userAgent.includes(mark))?.[1];
  const system = named(SYSTEMS);
  const app = insideDesktopHost() ? PRODUCT_NAME : named(BROWSERS);
  return app && system ? `${app} (${system})` : (app ?? '');
}

/** The name that its owner gave it, else its model's. */
export function givenDeviceName(): string | null {
  return null;
}
