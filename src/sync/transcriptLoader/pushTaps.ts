/** Brings a conversation up to date when the user opens it from a notification. */

import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { apiSocket } from '../apiSocket';
import type { SyncMembers } from '../engine/syncMembers';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';

type PushTapPorts = Pick<
  SyncMembers,
  'residentTailContinuable' | 'transcriptCursor' | 'loadVisibleSessionMessages'
>;

export function onPushTapped(sync: PushTapPorts, sessionId: string): void {
  // The notification came another way: the connection may have died in the background.
  apiSocket.verifyTransport('push-open');
  if (!hasLiveSubscriber(sessionId)) return;
  if (sync.residentTailContinuable(sessionId, 'open') && sync.transcriptCursor.catchUp(sessionId)) return;
  sync
    .loadVisibleSessionMessages(sessionId, { force: true, reason: 'push-open' })
    .catch((error) =>
      frontendLog(`💬 push-open catch-up failed for ${sessionId}: ${errorText(error)}`, 'warn'),
    );
}
