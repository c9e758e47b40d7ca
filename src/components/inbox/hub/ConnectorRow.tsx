import type { StatusTone } from '@/components/ui/StatusText';
import type { ConnectorEntry } from '@/sync/inbox/connectorEntries';
import { t } from '@/text';
import { ActionRow, type ActionRowProps, ROW_ICON_SIZE } from '../ActionRow';
import { ConnectorIcon } from '../ConnectorIcon';
import { AppleHealthIcon } from '../device/AppleHealthBadge';

export type ConnectorRowProps = {
  entry: ConnectorEntry;
  subtitle: string;
  /** Shows in place of an action. */
  state: { text: string; tone: StatusTone };
  busy: boolean;
  onPress: (entry: ConnectorEntry) => void;
  onResume: (sourceId: string) => void;
  onMount: (source: { sourceId: string; name: string }) => void;
};

/** One entry of the catalogue. */
export function ConnectorRow({ entry, subtitle, state, busy, onPress, ...actions }: ConnectorRowProps) {
  const { id, name, icon, backing } = entry;
  const isHealth = backing.kind === 'device' && backing.capability === 'health';
  const press = () => onPress(entry);
  return (
    <ActionRow
      title={name}
      subtitle={subtitle}
      icon={
        isHealth ? (
          <AppleHealthIcon size={ROW_ICON_SIZE} />
        ) : (
          <ConnectorIcon {...icon} size={ROW_ICON_SIZE} fallbackIcon="extension-puzzle-outline" />
        )
      }
      state={state}
      action={rowAction(entry, { ...actions, press })}
      busy={busy}
      onPress={press}
      testID={`connector-${id}`}
    />
  );
}

function rowAction(
  { id, name, state, unmounted, backing }: ConnectorEntry,
  { press, onResume, onMount }: Pick<ConnectorRowProps, 'onResume' | 'onMount'> & { press: () => void },
): ActionRowProps['action'] {
  const testID = `connector-action-${id}`;
  if (state === 'available' && backing.kind !== 'device') {
    const label = backing.kind === 'subscription' ? backing.actionLabel : null;
    return { label: label || t('connectors.connect'), run: press, testID };
  }
  if (backing.kind !== 'inbox-instance') return undefined;
  const { sourceId } = backing;
  if (state === 'paused') {
    return { label: t('inbox.sourceActionResumeShort'), run: () => onResume(sourceId), testID };
  }
  if (unmounted) return { label: t('inbox.mountAction'), run: () => onMount({ sourceId, name }), testID };
  return undefined;
}
