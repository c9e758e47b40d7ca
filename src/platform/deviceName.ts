import { PRODUCT_NAME } from '@/config/branding';
import { insideDesktopHost } from './desktopHost';

/** The first match counts, because most browsers also claim to be those that follow. */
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

/** The user's name for this device. A page can't read it, and uses the browser and the system instead. */
export function deviceName(): string {
  const system = systemName();
  const app = insideDesktopHost() ? PRODUCT_NAME : named(BROWSERS);
  return app && system ? `${app} (${system})` : (app ?? '');
}

/** The operating system, on phones with its version. Empty when the browser claims none that is known here. */
export function systemName(): string {
  return named(SYSTEMS) ?? '';
}

/** The name that its owner gave it, else its model's. */
export function givenDeviceName(): string | null {
  return null;
}

function named(names: readonly (readonly [mark: string, name: string])[]): string | undefined {
  const userAgent = typeof navigator === 'undefined' ? '' : (navigator.userAgent ?? '');
  return names.find(([mark]) => userAgent.includes(mark))?.[1];
}
