import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import type { SourceEntry } from '@/sync/inbox/sourceEntries';
import { t } from '@/text';
import { ActionRow, type ActionRowProps, ROW_ICON_SIZE } from '../ActionRow';
import { busyRow } from '../agentDraft';
import { ConnectorIcon } from '../ConnectorIcon';
import { askAgentToMount, resumeInstance } from '../instanceActions';
import { type Folding, SourceGroup } from './SourceGroup';
import type { InboxSources } from './useInboxSources';

export function ConnectedSources({
  inbox,
  entries,
  isSearching,
  folding,
  onOpen,
  onFindMore,
}: {
  inbox: InboxSources;
  entries: readonly SourceEntry[];
  isSearching: boolean;
  folding: Folding;
  onOpen: (sourceId: string) => void;
  onFindMore: () => void;
}) {
  if (entries.length === 0) {
    return isSearching ? (
      <CenteredNotice icon={null} title={t('inbox.searchNoMatch')} testID="sources-none" />
    ) : (
      <CenteredNotice icon={null} title={t('inbox.connectedEmpty')} testID="sources-empty">
        <Button
          label={t('inbox.tabAvailable')}
          size="compact"
          onPress={onFindMore}
          testID="sources-find-more"
        />
      </CenteredNotice>
    );
  }
  const rows = entries.map((entry) => {
    const { sourceId, name, typeLabel, platform, icon, statusText, tone } = entry;
    return (
      <ActionRow
        key={sourceId}
        title={name}
        subtitle={typeLabel || platform}
        icon={<ConnectorIcon {...icon} size={ROW_ICON_SIZE} />}
        state={{ text: statusText, tone }}
        action={actionOf(inbox, entry)}
        busy={isSourceBusy(inbox, sourceId)}
        onPress={() => onOpen(sourceId)}
        testID={`source-${sourceId}`}
      />
    );
  });
  return (
    <SourceGroup title={t('inbox.tabConnected')} rows={rows} folding={folding} testID="sources-connected" />
  );
}

export function isSourceBusy({ changes }: InboxSources, sourceId: string): boolean {
  return changes.isBusy(busyRow.instance(sourceId)) || changes.isBusy(busyRow.mount(sourceId));
}

function actionOf(inbox: InboxSources, entry: SourceEntry): ActionRowProps['action'] {
  const { sourceId, paused, unmounted } = entry;
  const testID = `source-action-${sourceId}`;
  if (paused) {
    const run = () => resumeInstance(inbox, sourceId);
    return { label: t('inbox.sourceActionResumeShort'), run, testID };
  }
  if (unmounted) return { label: t('inbox.mountAction'), run: () => askAgentToMount(inbox, entry), testID };
  return undefined;
}
