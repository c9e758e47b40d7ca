import { parseHandoffQr } from '@/auth/account/loginHandoff';
import { QR_LOGIN_PREFIX } from '@/auth/account/qrLogin';

export type ScanTarget =
  | { kind: 'login-handoff'; code: string }
  | { kind: 'terminal'; url: string }
  | { kind: 'unknown'; raw: string };

/** What a scanned code asks for. The setup code of an agent box is unknown as long as no screen sets one up. */
export function parseScanTarget(scanned: string): ScanTarget {
  const text = scanned.trim();
  const code = parseHandoffQr(text);
  if (code !== null) return { kind: 'login-handoff', code };
  return text.startsWith(QR_LOGIN_PREFIX) ? { kind: 'terminal', url: text } : { kind: 'unknown', raw: text };
}
