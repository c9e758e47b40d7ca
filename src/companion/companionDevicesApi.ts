/** The account's companion devices, as the server lists them, and the pairing of new ones by the code that they show. */
import { z } from 'zod';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { listOf, optionalText } from '@/utils/lenient';
import type { CompanionFetch } from './companionDevices';

export type CompanionDevice = {
  id: string;
  kind: string;
  /** A getter, since the fallback for an unnamed device follows the language. */
  readonly name: string;
  /** Epoch ms. */
  lastSeenAt: number | null;
  createdAt: number;
};

export type PairingApproval = { deviceId: string; readonly name: string };

const CODE = /^[0-9]{6}$/;

const DeviceSchema = z
  .object({
    id: z.string(),
    kind: z.string().min(1).catch('unknown'),
    name: optionalText,
    lastSeenAt: z.number().nullable().catch(null),
    createdAt: z.number().catch(0),
  })
  .transform(
    ({ name, ...device }): CompanionDevice => ({
      ...device,
      get name() {
        return name || t('i18nWobba.unnamedDevice');
      },
    }),
  );

const ListSchema = z.object({ devices: listOf(DeviceSchema) }).catch({ devices: [] });
const ApprovalSchema = z.object({ deviceId: optionalText, name: optionalText }).catch({});

/** These labels are the same in every language. */
const KIND_LABELS = new Map([
  ['apple-watch', 'Apple Watch'],
  ['phone', '手机通知'],
  ['quick-ask', '随手问'],
]);

export function companionKindLabel(kind: string): string {
  return kind === 'brooch' ? t('i18nSettings.brooch') : (KIND_LABELS.get(kind) ?? kind);
}

/** Null unless the text is six digits, apart from white space. */
export function normalizePairingCode(text: string): string | null {
  const code = text.replace(/\s/g, '');
  return CODE.test(code) ? code : null;
}

export async function approvePairingCode(
  fetch: CompanionFetch,
  serverUrl: string,
  text: string,
): Promise<PairingApproval> {
  const code = normalizePairingCode(text);
  if (!code) throw new PresentationFailure('i18nWobba.pairingCodeDigits');
  const response = await fetch(`${serverUrl}/v1/companion/pairing/approve`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ code }),
  });
  const { ok, status } = response;
  if (status === 404) throw new PresentationFailure('i18nWobba.pairingCodeExpired');
  if (!ok) throw new PresentationFailure('i18nWobba.pairDeviceFailed', { status });
  const { deviceId = '', name } = ApprovalSchema.parse(await response.json());
  return {
    deviceId,
    get name() {
      return name || t('i18nWobba.device');
    },
  };
}

export async function listCompanionDevices(
  fetch: CompanionFetch,
  serverUrl: string,
): Promise<CompanionDevice[]> {
  const response = await fetch(`${serverUrl}/v1/companion/devices`);
  const { ok, status } = response;
  if (!ok) throw new PresentationFailure('i18nWobba.readDeviceFailed', { status });
  return ListSchema.parse(await response.json()).devices;
}

/** A device that the server no longer knows counts as revoked. */
export async function revokeCompanionDevice(
  fetch: CompanionFetch,
  serverUrl: string,
  deviceId: string,
): Promise<void> {
  const { ok, status } = await fetch(`${serverUrl}/v1/companion/devices/${encodeURIComponent(deviceId)}`, {
    method: 'DELETE',
  });
  if (!ok && status !== 404) throw new PresentationFailure('i18nWobba.revokeDeviceFailed', { status });
}
