/** The link to the web console of the account's organisation, for its owners and admins. */
import { z } from 'zod';
import { hostedConsoleLinkAllowed } from '@/config/storefrontPolicy';
import { lenient } from '@/utils/lenient';
import { getHostedConsoleUrl, requireServerUrl } from '../server/serverConfig';
import { isOfficialHostedCloud } from '../server/serverRegion';
import { authedJson } from './authedFetch';

const ROLE_TIMEOUT_MS = 10_000;

const AnswerSchema = z.object({
  membership: z.object({
    role: z.enum(['owner', 'admin', 'member']),
    status: lenient(z.unknown()),
  }),
});

export type TenantRole = z.infer<typeof AnswerSchema>['membership']['role'];

/** The user's role in their organisation. Null after any failure, since the app works without it. */
export async function fetchTenantRole(): Promise<TenantRole | null> {
  try {
    const url = `${requireServerUrl()}/v1/tenant/me`;
    const { response, data } = await authedJson(url, { timeoutMs: ROLE_TIMEOUT_MS });
    return response.ok ? tenantRoleOf(data) : null;
  } catch {
    return null;
  }
}

export function tenantRoleOf(answer: unknown): TenantRole | null {
  const { data } = AnswerSchema.safeParse(answer);
  if (!data) return null;
  const { role, status } = data.membership;
  return status === undefined || status === 'active' ? role : null;
}

export function tenantConsoleAllowed(): boolean {
  return isOfficialHostedCloud() && hostedConsoleLinkAllowed();
}

export function tenantConsoleLinkVisible(role: TenantRole | null, allowed: boolean): boolean {
  return allowed && (role === 'owner' || role === 'admin');
}

export function tenantConsoleUrl(): string {
  return `${getHostedConsoleUrl()}/tenant`;
}
