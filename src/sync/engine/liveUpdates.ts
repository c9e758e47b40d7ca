/** Routes what the server pushes to the part of the engine that applies it. */

import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import type { PushHandler, PushSource } from '../socket/socketEvents';
import { EphemeralUpdates } from './ephemeralUpdates';
import { ServerUpdates } from './serverUpdates';
import { SessionEvents } from './sessionEvents';

type Sync = ConstructorParameters<typeof ServerUpdates>[0] &
  ConstructorParameters<typeof SessionEvents>[0] &
  ConstructorParameters<typeof EphemeralUpdates>[0];

export function createLiveUpdates(sync: Sync) {
  const { handleUpdate } = new ServerUpdates(sync);
  const events = new SessionEvents(sync);
  const { handleEphemeralUpdate, addActivityUpdate } = new EphemeralUpdates(sync);

  /** By the names of the socket's events. */
  const pushHandlers: Readonly<Record<string, PushHandler>> = {
    update: reportingFailure(handleUpdate),
    ephemeral: reportingFailure(handleEphemeralUpdate),
    'message-appended': reportingFailure(events.handleMessageAppended),
    'update-state': reportingFailure(events.handleSocketStateUpdate),
    'update-metadata': reportingFailure(events.handleSocketMetadataUpdate),
    'session-alive': reportingFailure(events.handleSocketSessionAlive),
  };

  return { pushHandlers, addActivityUpdate };
}

/** An update that can't be applied must not prevent the next one. */
function reportingFailure(
  handle: (payload: unknown, source?: PushSource) => void | Promise<void>,
): PushHandler {
  return async (payload, source) => {
    try {
      await handle(payload, source);
    } catch (error) {
      frontendLog(`Push not applied: ${errorText(error)}`, 'warn');
    }
  };
}
