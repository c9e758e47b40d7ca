/** The conversations in which a machine's sources of messages are mounted. */

import { openConversation } from '@/components/navigation/useOpenConversation';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadedView } from '@/components/ui/LoadedView';
import { Surface } from '@/components/ui/Surface';
import { hostedMachinesEnabled } from '@/config/editionFeatures';
import { connectorTemplateDisplayName, connectorTemplateForSource } from '@/sync/inbox/connectorNames';
import { mountedConversations } from '@/sync/inbox/mountedConversations';
import { useMountedConversationTitles } from '@/sync/inbox/mountedTitles';
import { daemonSupportsSessionMigration } from '@/sync/ops/migrationGate';
import { useStorage } from '@/sync/store/storage';
import { getCurrentLanguage, t } from '@/text';
import { InboxScroll } from '../InboxScroll';
import { MountedConversationRow } from './MountedConversationRow';
import type { PersonaCatchUp } from './personaCatchUp';
import { moveRoom, showSourceSheet, unmountRoom } from './roomActions';
import { type InboxRoomsState, type Rooms, useInboxRooms } from './useInboxRooms';

export type InboxRoomsProps = {
  machineId: string | undefined;
  title: string;
  onFindConnectors: () => void;
  catchUpPersonas: PersonaCatchUp;
};

/**
 * Loads the rooms and decides between the list and the notice. RoomList is mounted only once there
 * are a machine and loaded rooms, so its hooks can rely on both.
 */
export function InboxRooms({ machineId, title, onFindConnectors, catchUpPersonas }: InboxRoomsProps) {
  const state = useInboxRooms(machineId, catchUpPersonas);
  const { load } = state;
  // Shown in two cases: when no machine is given, where nothing can be listed, and when the
  // machine's list has loaded without a mount.
  const none = (
    <CenteredNotice
      icon="chatbubbles-outline"
      title={t('inbox.mountedEmpty')}
      hint={t('inbox.mountedEmptyHint')}
      testID="inbox-rooms-empty"
    >
      <Button
        label={t('connectors.tabConnectors')}
        size="compact"
        onPress={onFindConnectors}
        testID="inbox-empty-connect-sources"
      />
    </CenteredNotice>
  );
  return (
    <InboxScroll title={title} machineId={machineId} onRefresh={load.reload} testID="inbox-rooms">
      {machineId ? (
        <LoadedView load={load} isEmpty={({ mounts }) => mounts.length === 0} empty={none}>
          {(rooms) => <RoomList machineId={machineId} rooms={rooms} state={state} />}
        </LoadedView>
      ) : (
        none
      )}
    </InboxScroll>
  );
}

function RoomList({ machineId, rooms, state }: { machineId: string; rooms: Rooms; state: InboxRoomsState }) {
  // From here on a row stands for a conversation and not for a mount: each has one sessionId and
  // the sources that are mounted in it. The sessionId is also the key, so a row keeps its unfolded
  // state when the lists reload.
  const shown = mountedConversations(rooms.mounts);
  const titles = useMountedConversationTitles(shown.map(({ sessionId }) => sessionId));
  // The selector reduces the store to the answer for this machine, so that news about other
  // machines needn't render the list again.
  const takesPart = useStorage(({ daemonInfoByMachine }) =>
    daemonSupportsSessionMigration(daemonInfoByMachine.get(machineId)),
  );
  // Both must hold: the edition has hosted machines, and the daemon of this machine supports the
  // migration. Otherwise the rows get no onMigrate and leave the button out.
  const canMove = hostedMachinesEnabled() && takesPart;
  // Gives undefined for a source without a matching template, which the row then leaves to
  // distinctPlatforms.
  const platformOf = (source: string) => {
    const template = connectorTemplateForSource(source, rooms);
    return template && connectorTemplateDisplayName(template, getCurrentLanguage());
  };
  return (
    <Surface tone="grouped" padding={0}>
      {shown.map((room, index) => {
        const { sessionId, sources } = room;
        // The first source stands for the whole room in a move: it is the one handed to moveRoom,
        // and its name is the key under which state.moves is asked. Both must use the same source,
        // or the spinner would miss the running move.
        const [first] = sources;
        return (
          <MountedConversationRow
            key={sessionId}
            conversationTitle={titles.get(sessionId)}
            sources={sources}
            statusOf={(source) => rooms.states.get(source)}
            platformOf={platformOf}
            isChanging={state.changes.isBusy}
            onOpen={() => openConversation(sessionId, { machineId })}
            onSourcePress={(mount) => showSourceSheet(machineId, state, mount)}
            onUnmount={() => void unmountRoom(machineId, state, room, titles.get(sessionId))}
            onMigrate={canMove ? () => moveRoom(machineId, state, first) : undefined}
            migrating={state.moves.isBusy(first.source)}
            showDivider={index < shown.length - 1}
          />
        );
      })}
    </Surface>
  );
}
