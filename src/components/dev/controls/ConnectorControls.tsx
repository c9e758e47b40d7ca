import { useState } from 'react';
import { ConnectorMachineMigrationDialog } from '@/components/inbox/migration/ConnectorMachineMigrationDialog';
import { MigrationTargetModal } from '@/components/inbox/migration/MigrationTargetModal';
import { chooseTarget } from '@/components/inbox/migration/moveConnector';
import { MountedConversationRow } from '@/components/inbox/rooms/MountedConversationRow';
import { Button } from '@/components/ui/Button';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import type { MountedSources } from '@/sync/inbox/mountedConversations';
import { ControlRow, ControlSection } from './ControlSection';

const STATES: Readonly<Record<string, string>> = {
  mail: 'receiving',
  chat: 'reconnecting',
  doorbell: 'unavailable',
  board: 'paused',
};

const SOURCES: readonly MountedSources[] = [
  [
    { source: 'mail', sessionId: 'many', displayName: 'Work email' },
    { source: 'chat', sessionId: 'many', displayName: 'Garden chat' },
    { source: 'doorbell', sessionId: 'many', displayName: 'Doorbell at the garden gate' },
    { source: 'board', sessionId: 'many', displayName: 'Notice board' },
  ],
  [
    { source: 'mail', sessionId: 'two', displayName: 'Work email' },
    { source: 'board', sessionId: 'two', displayName: 'Notice board' },
  ],
];

const SITES = [
  { machineId: 'small', sitePrefix: 'garden-shed', memGiB: 2, roomsHosted: 4, roomCapacity: 4 },
  { machineId: 'large', sitePrefix: 'greenhouse', memGiB: 8, roomsHosted: 1, roomCapacity: 16 },
];

const MACHINES = [
  {
    machineId: 'site',
    label: 'greenhouse',
    detail: 'Online',
    kind: 'site',
    category: 'Sites',
    eligible: true,
  },
  { machineId: 'laptop', label: 'Laptop', detail: 'Offline', kind: 'machine', eligible: false },
];

/** No build can move connectors yet, so this is the only place that shows the dialogs for it. */
export function ConnectorControls() {
  const [answer, setAnswer] = useState<string | null>('');
  const [isMoving, setMoving] = useState(false);
  const name = 'Garden chat';
  const chooseSite = (targets: typeof SITES) =>
    chooseTarget(ConnectorMachineMigrationDialog, {
      displayName: name,
      messageCount: 128,
      sizeBytes: 3_500_000,
      targets,
    });
  const chooseMachine = () =>
    chooseTarget(MigrationTargetModal, { title: 'Move this conversation', targets: MACHINES });
  return (
    <ControlSection title="Connectors">
      <Surface tone="grouped" padding={0}>
        {SOURCES.map((sources, index) => (
          <MountedConversationRow
            key={sources[0].sessionId}
            conversationTitle={index ? undefined : 'Clover'}
            sources={sources}
            statusOf={(source) => STATES[source]}
            platformOf={(source) => source}
            isChanging={() => false}
            onOpen={() => {}}
            onSourcePress={() => {}}
            onUnmount={() => {}}
            onMigrate={() => setMoving(!isMoving)}
            migrating={isMoving && index === 1}
            showDivider={index === 0}
          />
        ))}
      </Surface>
      <ControlRow label="Moving one">
        {(
          [
            ['to a site', () => chooseSite(SITES)],
            ['without a site', () => chooseSite([])],
            ['to any machine', chooseMachine],
          ] as const
        ).map(([label, choose]) => (
          <Button
            key={label}
            label={label}
            variant="secondary"
            onPress={async () => setAnswer(await choose())}
            testID={`move ${label}`}
          />
        ))}
        <Text testID="move-answer">{answer ?? 'nothing'}</Text>
      </ControlRow>
    </ControlSection>
  );
}
