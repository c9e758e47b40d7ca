/** What the details of one connected source say. */
import { t } from '@/text';
import { formatTimeOrMoment } from '@/text/formatMoment';
import type { HostPlugin } from '../hostPlugins/hostPlugin';
import type {
  ConnectorTemplate,
  InboxSourceSession,
  InboxSourceStatus,
  InboxSubscription,
} from '../ops/inboxSources';
import type { ConnectorIconLook } from './connectorEntries';
import { connectorOrigin, connectorTypeLabel, type HubData, lookOf } from './hubEntries';
import {
  type StaticPluginSource,
  type StaticSourceRuntimeState,
  staticPluginSources,
  staticSourceRuntimeState,
} from './staticPluginSources';

const SECOND_MS = 1000;
const MINUTE_MS = 60_000;
/** A smaller value is a placeholder and not a time. */
const MIN_CREATED_AT_SECONDS = 1_000_000;

export type ConnectorInstance = {
  sourceId: string;
  name: string;
  typeLabel: string;
  description: string;
  icon: ConnectorIconLook;
  statusText: string;
  tone: 'good' | 'off' | 'warning';
  paused: boolean;
  /** It receives, but is mounted in no conversation. */
  unmounted: boolean;
  /** Where it is mounted. */
  sessionId?: string;
  accountLabel?: string;
  connectedAtLabel?: string;
  nextPoll?: string;
  rejected?: string;
  plugin?: HostPlugin;
  origin:
    | { kind: 'subscription'; subscription: InboxSubscription; template?: ConnectorTemplate; state?: string }
    | { kind: 'static'; source: StaticPluginSource; state: StaticSourceRuntimeState };
};

/** What is known of a machine's sources. */
export type SourcesData = Pick<
  HubData,
  'templates' | 'subscriptions' | 'sourceStatuses' | 'sourceSessions' | 'hostPlugins'
>;

/** Undefined once the machine no longer has the source. */
export function instanceDetailModel(
  sourceId: string,
  data: SourcesData,
  now = Date.now(),
): ConnectorInstance | undefined {
  const status = data.sourceStatuses.find(({ source }) => source === sourceId);
  const mount = data.sourceSessions.find(({ source }) => source === sourceId);
  const sessionId = mount?.sessionId;
  const common = {
    sourceId,
    sessionId,
    nextPoll: nextPollHint(status, now),
    rejected: sessionId ? undefined : rejectedHint(status),
  };

  const subscription = data.subscriptions.find(({ id }) => id === sourceId);
  if (subscription) {
    const { template, plugin, platform, icon } = connectorOrigin(subscription, data);
    const { displayName, externalId, account, createdAt = 0 } = subscription;
    return {
      ...common,
      ...reception(status?.state, mount),
      name: displayName || sourceId,
      typeLabel: connectorTypeLabel(platform),
      description: plugin?.description || (template ? platform : ''),
      icon,
      accountLabel: externalId || account,
      connectedAtLabel:
        createdAt > MIN_CREATED_AT_SECONDS ? formatTimeOrMoment(createdAt * SECOND_MS) : undefined,
      plugin,
      origin: { kind: 'subscription', subscription, template, state: status?.state },
    };
  }

  const source = staticPluginSources(data.hostPlugins).find((other) => other.sourceId === sourceId);
  if (!source) return undefined;
  const { plugin, displayName } = source;
  const state = staticSourceRuntimeState(plugin, status?.state);
  const isReceiving = state === 'stopped' || state === 'listening' || state === 'reconnecting';
  return {
    ...common,
    ...reception(isReceiving ? status?.state : undefined, mount),
    name: displayName,
    typeLabel: connectorTypeLabel(plugin.name || displayName),
    description: plugin.description,
    icon: lookOf(plugin),
    plugin,
    origin: { kind: 'static', source, state },
  };
}

/** Whether it was made from a template, and so is the user's own to rename and delete. */
export function isOwnConnector({ origin }: Pick<ConnectorInstance, 'origin'>): boolean {
  return origin.kind === 'subscription' && !!origin.subscription.pluginId;
}

/** When a source that is polled is polled next. */
function nextPollHint(status: InboxSourceStatus | undefined, now: number): string | undefined {
  if (status?.nextPollAt === undefined) return undefined;
  const minutes = Math.round((status.nextPollAt * SECOND_MS - now) / MINUTE_MS);
  return t('inbox.sourceNextPollHint', { minutes: Math.max(0, minutes) });
}

/** The messages that were lost because the source was mounted nowhere. */
function rejectedHint(status: InboxSourceStatus | undefined): string | undefined {
  const count = status?.unboundRejectedEvents ?? 0;
  if (count <= 0) return undefined;
  const at = status?.lastUnboundRejectAt;
  return t('inbox.sourceUnboundRejected', { count, time: at ? formatTimeOrMoment(at * SECOND_MS) : '—' });
}

type Reception = Pick<ConnectorInstance, 'statusText' | 'tone' | 'paused' | 'unmounted'>;

function reception(state: string | undefined, mount: InboxSourceSession | undefined): Reception {
  const as = (statusText: string, tone: ConnectorInstance['tone'] = 'warning'): Reception => ({
    statusText,
    tone,
    paused: state === 'paused',
    unmounted: state === 'receiving' && !mount,
  });
  switch (state) {
    case 'receiving':
      return mount ? as(t('inbox.sourceStatusListening'), 'good') : as(t('inbox.sourceStatusUnmountedShort'));
    case 'reconnecting':
      return as(t('inbox.sourceStatusReconnecting'));
    case 'paused':
      return as(t('inbox.sourceStatusPaused'), 'off');
    case 'unavailable':
      return as(t('inbox.sourceStatusNotEnabled'));
    default:
      return as(t('inbox.sourceStatusConnecting'));
  }
}
