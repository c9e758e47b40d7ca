import { parseHandoffQr } from '@/auth/account/loginHandoff';
import { QR_LOGIN_PREFIX } from '@/auth/account/qrLogin';
import { ORLET_SETUP_HOSTS } from '@/config/siteSettings';
import { parseUrl } from '@/sync/server/endpointPolicy';

export type ScanTarget =
  | { kind: 'login-handoff'; code: string }
  | { kind: 'terminal'; url: string }
  /** An agent box that waits for its setup. The name is null if the code doesn't include it. */
  | { kind: 'orlet-provision'; name: string | null }
  | { kind: 'unknown'; raw: string };

const SETUP_PATH = /^\/ble\/?$/;
const BOX_NAME = /^Norvo-[\da-f]{4}$/i;

/** Determines what a scanned code is for. */
export function parseScanTarget(scanned: string): ScanTarget {
  const text = scanned.trim();
  const code = parseHandoffQr(text);
  if (code !== null) return { kind: 'login-handoff', code };
  if (text.startsWith(QR_LOGIN_PREFIX)) return { kind: 'terminal', url: text };

  const url = parseUrl(text);
  if (
    url?.protocol !== 'https:' ||
    !ORLET_SETUP_HOSTS.includes(url.hostname) ||
    !SETUP_PATH.test(url.pathname)
  ) {
    return { kind: 'unknown', raw: text };
  }
  const name = url.searchParams.get('d') ?? '';
  return { kind: 'orlet-provision', name: BOX_NAME.test(name) ? name : null };
}
