/**
 * The hosted machines on the platform's server. No request is ever repeated: one that seems to have failed may have
 * been charged.
 */
import { z } from 'zod';
import {
  type HostedMachine,
  HostedMachineSchema,
  type SiteInvocation,
  SiteInvocationSchema,
  type SiteRegion,
  SiteRegionSchema,
} from '@/sync/machines/hostedMachines';
import { type HostPlan, HostPlanSchema } from '@/sync/machines/hostedPlans';
import { listOf, optionalNumber, textOrNull } from '@/utils/lenient';
import { requireServerUrl } from '../server/serverConfig';
import { type AuthedFetchOptions, authedFetch } from './authedFetch';
import { readServerAnswer, ServerAnswerError } from './readServerAnswer';

export const FALLBACK_REGION_ID = 'ap-guangzhou';

/** The server may answer only once its cloud has done what is paid for. */
const PAYMENT = { timeoutMs: 120_000 };
/** Asks how something stands, and changes nothing. */
const QUESTION = { repeatable: true };

/** The services of a site's host that can be restarted. */
export type RestartTarget = 'agent' | 'app' | 'caddy' | 'all';

export class HostedMachineApiError extends ServerAnswerError {
  override name = 'HostedMachineApiError';
}

// The charge has already happened, so an answer without its amounts must not count as a failure.
const charged = { amountYuan: optionalNumber, balanceAfter: optionalNumber };

const PurchaseSchema = z.object({ hostedMachineId: z.string().catch(''), siteUrl: textOrNull, ...charged });
const FinalizedSchema = z.object({ siteUrl: textOrNull, publicIp: textOrNull });
const PrefixSchema = z.object({ available: z.boolean(), reason: textOrNull });
const SuggestionSchema = z.object({ suggested: textOrNull, available: z.boolean().catch(false) });
const RegionsSchema = z.object({ regions: listOf(SiteRegionSchema), defaultRegionId: textOrNull });
const RenewalSchema = z.object({
  ...charged,
  periodEnd: z.union([z.string(), z.number()]).nullable().catch(null),
});
const DiskSchema = z.object({ amountYuan: optionalNumber, diskGiB: optionalNumber });
const StartedSchema = z.object({ invocationId: z.string() });

export type HostedPurchase = z.infer<typeof PurchaseSchema>;
export type HostedRenewal = z.infer<typeof RenewalSchema>;

export async function fetchHostedMachines(): Promise<HostedMachine[]> {
  const answer = await ask('GET', '', 'hosted-machines');
  return z.object({ machines: listOf(HostedMachineSchema) }).parse(answer).machines;
}

export async function purchaseHostedMachine({
  regionId = FALLBACK_REGION_ID,
  planId,
  months,
  sitePrefix,
}: {
  regionId?: string;
  planId: string;
  months: number;
  sitePrefix: string;
}): Promise<HostedPurchase> {
  return PurchaseSchema.parse(
    await ask('POST', '', 'purchase', { regionId, planId, months, sitePrefix }, PAYMENT),
  );
}

/** Fails while the machine is still being created. */
export async function finalizeHostedMachine(id: string): Promise<z.infer<typeof FinalizedSchema>> {
  return FinalizedSchema.parse(await ask('POST', `/${id}/finalize`, 'finalize', undefined, QUESTION));
}

/** Releases a running machine, and forgets a released one. Its data stays unless that is purged too. */
export function deleteHostedMachine(
  id: string,
  { purgeData, confirm }: { purgeData?: boolean; confirm?: string } = {},
): Promise<unknown> {
  const body = { purgeData: purgeData === true, ...(confirm !== undefined && { confirm }) };
  return ask('DELETE', `/${id}`, 'delete-hosted-machine', body);
}

export async function checkPrefixAvailable(prefix: string): Promise<z.infer<typeof PrefixSchema>> {
  const query = `prefix=${encodeURIComponent(prefix)}`;
  return PrefixSchema.parse(await ask('GET', `/prefix-available?${query}`, 'prefix-available'));
}

export async function fetchSuggestedPrefix(): Promise<z.infer<typeof SuggestionSchema>> {
  return SuggestionSchema.parse(await ask('GET', '/suggested-prefix', 'suggested-prefix'));
}

export async function fetchSiteRegions(): Promise<{ regions: SiteRegion[]; defaultRegionId: string | null }> {
  return RegionsSchema.parse(await ask('GET', '/regions', 'hosted-machines/regions'));
}

export async function fetchHostPlans(regionId: string = FALLBACK_REGION_ID): Promise<HostPlan[]> {
  const query = `regionId=${encodeURIComponent(regionId)}`;
  const answer = await ask('GET', `/plans?${query}`, 'hosted-machines/plans');
  return z.object({ plans: listOf(HostPlanSchema) }).parse(answer).plans;
}

export async function renewHostedMachine(id: string, months: number): Promise<HostedRenewal> {
  return RenewalSchema.parse(await ask('POST', `/${id}/renew`, 'renew', { months }, PAYMENT));
}

export function setAutoRenew(id: string, enabled: boolean): Promise<unknown> {
  return ask('POST', `/${id}/auto-renew`, 'auto-renew', { enabled });
}

export async function expandHostedMachineDisk(
  id: string,
  targetGiB: number,
): Promise<z.infer<typeof DiskSchema>> {
  return DiskSchema.parse(await ask('POST', `/${id}/expand-disk`, 'expand-disk', { targetGiB }, PAYMENT));
}

/** Installs the site's agent again and links it to the account. */
export function rebindAgent(id: string): Promise<unknown> {
  return ask('POST', `/${id}/rebind-agent`, 'rebind-agent');
}

export function startHostedMachineUpdate(id: string): Promise<unknown> {
  return ask('POST', `/${id}/update`, 'start-hosted-machine-update');
}

/** The site then only serves files. */
export function removeAppBackend(id: string): Promise<unknown> {
  return ask('DELETE', `/${id}/app`, 'remove-app');
}

/** Like `probeSiteStatus`, it resolves to the id with which `fetchInvocation` reads the command's progress. */
export async function restartSiteServices(id: string, target: RestartTarget): Promise<string> {
  const answer = await ask('POST', `/${id}/restart-services`, 'restart-site-services', { target });
  return StartedSchema.parse(answer).invocationId;
}

export async function probeSiteStatus(id: string): Promise<string> {
  const answer = await ask('POST', `/${id}/status-probe`, 'site-status-probe', undefined, QUESTION);
  return StartedSchema.parse(answer).invocationId;
}

export async function fetchInvocation(id: string, invocationId: string): Promise<SiteInvocation> {
  return SiteInvocationSchema.parse(
    await ask('GET', `/${id}/invocations/${invocationId}`, 'site-invocation'),
  );
}

export function rebootSiteMachine(id: string): Promise<unknown> {
  return ask('POST', `/${id}/reboot`, 'reboot-site-machine');
}

async function ask(
  method: 'GET' | 'POST' | 'DELETE',
  path: string,
  label: string,
  body?: unknown,
  options: Pick<AuthedFetchOptions, 'timeoutMs' | 'repeatable'> = {},
): Promise<unknown> {
  const response = await authedFetch(`${requireServerUrl()}/v1/hosted-machines${path}`, {
    ...options,
    method,
    ...(body !== undefined && {
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    }),
  });
  return readServerAnswer(response, label, HostedMachineApiError);
}
