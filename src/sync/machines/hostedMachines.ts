/** Hosted machines, which the account rents from the platform and calls sites: each serves a website. */
import { z } from 'zod';
import { t } from '@/text';
import { lenient, numberOrNull, optionalNumber, textOrNull } from '@/utils/lenient';
import { parseUrl } from '../server/endpointPolicy';
import { MachineUpdateOperationSchema } from './machineUpdateOperation';

const DAY_MS = 86_400_000;
const EXPIRES_SOON_DAYS = 7;

const flag = z.boolean().catch(false);
/** A time in any form that `Date` accepts. */
const moment = z.union([z.string(), z.number()]).nullable().catch(null);

export const HostedMachineSchema = z.object({
  id: z.string(),
  /** "provisioning", "active", "suspended", "archived", "released", or one that only newer servers know. */
  status: z.string(),
  /** The site's identifier, and the first label of its address. */
  sitePrefix: z.string().catch(''),
  /** None where the site can be reached inside the cluster only. */
  siteUrl: textOrNull,
  publicIp: textOrNull,
  diskGiB: z.number().catch(0),
  /** What each further GiB costs, where the server tells. */
  diskYuanPerGiB: optionalNumber,
  regionId: z.string().catch(''),
  /** The configuration that was rented, where the server tells. Its price is that of a renewal. */
  planId: textOrNull,
  /** The account's machine as which the site's agent is registered. */
  machineId: textOrNull,
  agentBound: flag,
  installedAgentVersion: textOrNull,
  latestAgentVersion: textOrNull,
  updateAvailable: flag,
  latestUpdate: lenient(MachineUpdateOperationSchema.nullable()),
  autoRenew: flag,
  currentPeriodEnd: moment,
  /** A site without one only serves files. */
  appStartCommand: textOrNull,
});

export type HostedMachine = z.infer<typeof HostedMachineSchema>;

export const SiteRegionSchema = z.object({
  regionId: z.string(),
  label: z.string().catch(''),
  tagline: z.string().catch(''),
  /** The ids of the plugins whose platforms can be reached from there; missing where the server doesn't know. */
  platforms: lenient(z.array(z.string())),
});

export type SiteRegion = z.infer<typeof SiteRegionSchema>;

/** A maintenance command that runs, or ran, on a hosted machine. */
export const SiteInvocationSchema = z.object({
  state: z.enum(['running', 'succeeded', 'failed', 'unknown']).catch('unknown'),
  exitCode: numberOrNull,
  output: z.string().catch(''),
  errorMessage: textOrNull,
  startedAt: moment,
  finishedAt: moment,
});

export type SiteInvocation = z.infer<typeof SiteInvocationSchema>;

export type ExpiryStage = { label: string; tone: 'ok' | 'warn' | 'danger' };

export function daysUntilExpiry(time: string | number, now: number): number {
  return Math.ceil((new Date(time).getTime() - now) / DAY_MS);
}

export function isServing({ status }: HostedMachine): boolean {
  return status === 'active';
}

export function canOpenSite(machine: HostedMachine): boolean {
  return !!machine.siteUrl && isServing(machine);
}

export function needsAgentRebind(machine: HostedMachine): boolean {
  return isServing(machine) && !machine.agentBound;
}

export function hasAppBackend({ appStartCommand }: HostedMachine): boolean {
  return !!appStartCommand;
}

export function siteAccessLabel({ siteUrl, publicIp }: HostedMachine): string {
  return siteUrl ? publicIp || siteUrl : t('i18nOther.clusterAccess');
}

export function siteDisplayName({ siteUrl, sitePrefix }: HostedMachine): string {
  const url = parseUrl(siteUrl ?? '');
  return url ? url.host + url.pathname.replace(/\/$/, '') : sitePrefix;
}

/** Without billing, nothing expires. `now` is the server's time. */
export function expiryStageLabel(
  { status, currentPeriodEnd }: HostedMachine,
  billed: boolean = true,
  now = Date.now(),
): ExpiryStage {
  switch (status) {
    case 'archived':
      return {
        label: billed ? t('i18nOther.archivedRenew') : t('i18nOther.archivedRetained'),
        tone: 'danger',
      };
    case 'released':
      return { label: t('i18nOther.released'), tone: 'danger' };
    case 'suspended':
      return {
        label: billed ? t('i18nOther.suspendedRenew') : t('i18nOther.suspendedRetained'),
        tone: 'danger',
      };
  }
  const days = billed && currentPeriodEnd !== null ? daysUntilExpiry(currentPeriodEnd, now) : Number.NaN;
  if (Number.isNaN(days)) return { label: t('i18nOther.running'), tone: 'ok' };
  if (days < 0) return { label: t('i18nOther.expired'), tone: 'danger' };
  return { label: t('i18nOther.expiresDays', { days }), tone: days <= EXPIRES_SOON_DAYS ? 'warn' : 'ok' };
}
