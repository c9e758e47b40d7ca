/** The texts of a row in the connectors hub. */
import type { StatusTone } from '@/components/ui/StatusText';
import { abilityBadges, type ConnectorCategory, type ConnectorEntry } from '@/sync/inbox/connectorEntries';
import { type CapabilityRowKind, capabilityRowModel } from '@/sync/inbox/device/capabilityRows';
import type { DeviceGrant } from '@/sync/inbox/device/grants';
import { t } from '@/text';

export function categoryLabel(category: ConnectorCategory): string {
  switch (category) {
    case 'iphone':
      return t('connectors.catIphone');
    case 'productivity':
      return t('connectors.catProductivity');
    case 'communication':
      return t('connectors.catCommunication');
    case 'data':
      return t('connectors.catData');
    case 'dev':
      return t('connectors.catDev');
    case 'life':
      return t('connectors.catLife');
    case 'other':
      return t('connectors.catOther');
  }
}

export function stateText(
  { backing, state, unmounted }: ConnectorEntry,
  grants: readonly DeviceGrant[],
): { text: string; tone: StatusTone } {
  if (backing.kind === 'device') {
    const grant = grants.find(({ capability }) => capability === backing.capability);
    return capabilityStateText(capabilityRowModel(backing.capability, grant?.state ?? null));
  }
  if (unmounted) return { text: t('inbox.sourceStatusUnmountedShort'), tone: 'warning' };
  switch (state) {
    case 'paused':
      return { text: t('connectors.statePaused'), tone: 'off' };
    case 'attention':
      return { text: t('connectors.stateAttention'), tone: 'warning' };
    case 'connected':
      return { text: t('connectors.stateConnected'), tone: 'good' };
    case 'unsupported':
      return { text: t('connectors.stateUnavailable'), tone: 'off' };
    case 'available':
      return { text: '', tone: 'off' };
  }
}

export function connectorSubtitle(
  entry: ConnectorEntry,
  grants: readonly DeviceGrant[],
  /** The name of the conversation that gets the connector's messages. */
  conversation?: string,
): string {
  const { backing, tier, typeLabel, unmounted, state, description, verified } = entry;
  const abilities = abilityBadges(entry).map((ability) => {
    if (ability === 'use') return t('connectors.abilityUse');
    if (conversation && !unmounted) return t('inbox.deliversTo', { name: conversation });
    // An unmounted source already says that nobody gets its messages.
    return !unmounted && t('connectors.abilityReceive');
  });
  const isDenied =
    backing.kind === 'device' &&
    grants.some(({ capability, state }) => capability === backing.capability && state === 'denied');
  const parts =
    tier === 'instance' && typeLabel
      ? [
          typeLabel,
          unmounted
            ? t('inbox.sourceStatusUnmountedShort')
            : state === 'paused' && t('connectors.statePaused'),
          ...abilities,
        ]
      : [
          // This comes first, because a long description pushes what follows off the row.
          !verified && t('connectors.unverified'),
          description,
          ...abilities,
          isDenied && t('connectors.openSettings'),
        ];
  const shown = parts.flatMap((part) => part || []);
  // A description may be a sentence, whose full stop would come before the next part's dot.
  return shown
    .map((part, index) => (index < shown.length - 1 ? part.replace(/([^.])[.。]$/, '$1') : part))
    .join(' · ');
}

function capabilityStateText(kind: CapabilityRowKind): { text: string; tone: StatusTone } {
  switch (kind) {
    case 'allowed':
      return { text: t('connectors.allowed'), tone: 'good' };
    case 'allow':
      return { text: t('connectors.stateNotAllowed'), tone: 'off' };
    case 'open-settings':
      return { text: t('connectors.stateDenied'), tone: 'warning' };
    case 'unavailable':
      return { text: t('connectors.stateUnavailable'), tone: 'off' };
  }
}
