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

export function connectorSubtitle(entry: ConnectorEntry, grants: readonly DeviceGrant[]): string {
  const { backing, tier, typeLabel, unmounted, state, description, verified } = entry;
  const abilities = abilityBadges(entry).map((ability) =>
    t(ability === 'use' ? 'connectors.abilityUse' : 'connectors.abilityReceive'),
  );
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
          description,
          ...abilities,
          isDenied && t('connectors.openSettings'),
          !verified && t('connectors.unverified'),
        ];
  return parts.filter(Boolean).join(' · ');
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
