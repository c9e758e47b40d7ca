/** The account's sites that can take over a connector. */
import { z } from 'zod';
import { t } from '@/text';
import { isJsonObject } from '@/utils/json';
import { listOf, optionalText } from '@/utils/lenient';
import { requireServerUrl } from '../server/serverConfig';
import { authedFetch } from './authedFetch';
import { ServerAnswerError } from './readServerAnswer';

const SiteSchema = z.object({
  /** The machine of the site's agent, which takes over the connector. */
  machineId: z.string(),
  /** The site's name. */
  sitePrefix: z.string().catch(''),
  memGiB: z.number().catch(0),
  /** The number of conversations with connectors that the site has, and how many it can run well. */
  roomsHosted: z.number().catch(0),
  roomCapacity: z.number().catch(0),
  regionId: optionalText,
});

export type ConnectorSiteTarget = z.infer<typeof SiteSchema>;

export class ConnectorSiteApiError extends ServerAnswerError {
  override name = 'ConnectorSiteApiError';
}

export async function fetchConnectorSiteTargets(): Promise<ConnectorSiteTarget[]> {
  const response = await authedFetch(`${requireServerUrl()}/v1/duty/hosted-targets`);
  if (response.ok) return z.object({ targets: listOf(SiteSchema) }).parse(await response.json()).targets;

  const body: unknown = await response.json().catch(() => null);
  const { message, error } = isJsonObject(body) ? body : {};
  const code = typeof error === 'string' ? error : '';
  throw new ConnectorSiteApiError(
    (typeof message === 'string' && message) || code || `hosted-targets: ${response.status}`,
    code || 'unknown',
    response.status,
  );
}

/** A warning for a site that has reached its capacity. */
export function connectorSiteCapacityWarning({
  roomsHosted,
  roomCapacity,
  memGiB,
}: ConnectorSiteTarget): string | undefined {
  if (roomsHosted < roomCapacity) return undefined;
  return t('connectorMigration.capacityWarning', {
    memory: memGiB,
    capacity: roomCapacity,
    used: roomsHosted,
  });
}
