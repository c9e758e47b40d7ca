/** Hands what the daemons of other machines announce to whom it concerns. The server passes it on. */

import { errorText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { publishAppEvent } from '../machines/appEvents';
import { storage } from '../store/storage';
import {
  dispatchDaemonPushEvent,
  dispatchHostEventPayload,
  dispatchLlmProfilesUpdated,
  dispatchMachineSnapshotPayload,
} from './daemonPayloads';
import { featurePorts } from './featurePorts';
import { dispatchRelayedSessionEvent, type RelayedSessionEventMembers } from './relayedSessionEvents';
import {
  BROWSER_PANE_COMMAND_CHANNEL,
  isMachineLocalRelayChannel,
  relayedBrowserPaneTabsSync,
} from './relayPolicy';
import type { SyncMembers } from './syncMembers';

/**
 * Taken from the member's own signature, so the guard's type here follows any change made in
 * `SyncMembers`.
 */
type Guard = Parameters<SyncMembers['dispatchDaemonNotification']>[3];

export class DaemonNotifications {
  constructor(private readonly sync: RelayedSessionEventMembers) {}

  /**
   * An arrow function in a field, so `this` stays bound when the member is handed on by itself. An
   * error thrown while one notification is handled ends here as a warning that names its channel,
   * and the caller can go on with the next.
   */
  readonly dispatchDaemonNotification: SyncMembers['dispatchDaemonNotification'] = (
    channel,
    data,
    sourceMachineId,
    guard,
  ) => {
    try {
      this.dispatch(channel, data, sourceMachineId, guard);
    } catch (error) {
      frontendLog(`daemon-notification dispatch error (${channel}): ${errorText(error)}`, 'warn');
    }
  };

  private dispatch(channel: string, data: unknown, sourceMachineId: string, guard: Guard): void {
    // This test comes before the switch, so a machine-local channel is dropped even if a case
    // below would match its name.
    if (isMachineLocalRelayChannel(channel)) {
      frontendLog(`📥 daemon-notification: dropping relayed machine-local channel ${channel}`, 'debug');
      return;
    }
    // Cases that read single fields use `record`, where a payload that is not an object simply has
    // no fields. Cases that hand on the whole payload use `data`, exactly as it arrived.
    const record = isJsonObject(data) ? data : {};
    switch (channel) {
      case 'host-event':
        dispatchHostEventPayload(this.sync, data);
        break;
      case 'local-session-event': {
        // The outer channel only says that a session event was relayed. The event's own name and
        // payload lie one level deeper, in `record`.
        const event = typeof record.channel === 'string' ? record.channel : '';
        dispatchRelayedSessionEvent(this.sync, event, record.payload, sourceMachineId);
        break;
      }
      case 'machine-snapshot-update':
        dispatchMachineSnapshotPayload(data, sourceMachineId);
        break;
      case 'llm-profiles-updated':
        dispatchLlmProfilesUpdated(record.machineId);
        break;
      case 'card-updated':
      case 'work-item-updated':
      case 'device-tool-request':
      case 'user-question-updated':
      case 'secret-prompt-updated':
        // The payload is handed on unchanged and only the name gets a prefix: `card-updated` is
        // published as `norvo:card-updated`.
        publishAppEvent(`norvo:${channel}`, data);
        break;
      case BROWSER_PANE_COMMAND_CHANNEL:
        dispatchBrowserPaneCommand(record, sourceMachineId, guard);
        break;
      case 'diag-pull-client-ring':
        // The promise is not awaited, so the `try` around `dispatch` could not catch its
        // rejection. It needs a `catch` of its own.
        dispatchDaemonPushEvent({ channel, payload: data }).catch((error) =>
          frontendLog(`diag-pull-client-ring relay error: ${errorText(error)}`, 'warn'),
        );
        break;
      default:
        frontendLog(`📥 daemon-notification: unknown channel ${channel}`, 'debug');
    }
  }
}

/** Only the machine on which a session runs shows its browser pane. */
function dispatchBrowserPaneCommand(
  data: Readonly<Record<string, unknown>>,
  sourceMachineId: string,
  guard: Guard,
): void {
  const command = relayedBrowserPaneTabsSync(BROWSER_PANE_COMMAND_CHANNEL, data);
  if (!command) {
    frontendLog(`📥 browser-pane-command: ignoring non-relayable command ${data.command}`, 'debug');
    return;
  }
  const { sessionId } = command;
  // A missing guard counts as one that is no longer current, so a command without a guard is
  // dropped as well.
  if (!guard?.current() || !sourceMachineId || typeof sessionId !== 'string') return;
  // Stricter than `isOfAnotherMachine`, which accepts unknown ids: a session that is not in the
  // store, or has no machine id, yields undefined here and the command is dropped.
  if (storage.getState().sessions.get(sessionId)?.metadata?.machineId !== sourceMachineId) return;
  try {
    featurePorts.ingestRelayedPaneReadModel(command, sourceMachineId, guard);
  } catch (error) {
    frontendLog(`browser-pane-command tabs-sync error: ${errorText(error)}`, 'warn');
  }
}
