/** Explains why a call ended, from what the machine or the room reports. */
import { t } from '@/text';

const REJECTED =
  /access denied|good standing|ws_close_1007|\bunauthori[sz]ed\b|\binvalid api[- ]?key\b|\b40[13]\b/i;

/** A text for the user, or null when the machine gave no reason. */
export function describeLiveEndReason(rawReason: string | null | undefined): string | null {
  const reason = rawReason?.trim();
  if (!reason) return null;
  if (REJECTED.test(reason)) return t('i18nLive.providerRejected', { reason });
  if (/provider closed the stream/i.test(reason)) return t('i18nLive.providerDisconnected');
  return t('i18nLive.providerReason', { reason });
}

/** LiveKit's numbers for an unknown reason, a failed join and a closed signal connection. */
const NETWORK_REASONS = [0, 7, 9];

export function isNetworkDisconnect(reason: number | null | undefined): boolean {
  return reason === null || reason === undefined || NETWORK_REASONS.includes(reason);
}
