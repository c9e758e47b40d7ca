/** The text about the connection on the remote screen. */
import type { RemoteControlMode } from '@/sync/ops/remoteControl';
import { type TextKey, t } from '@/text';
import type { RemoteLinkState } from './RemoteConnection';

type RemoteStatusFacts = Pick<RemoteLinkState, 'state' | 'ended' | 'latencyMs'> & {
  hasVideo: boolean;
  startFailed: boolean;
  /** The access that the machine has granted. Null until it has answered. */
  mode: RemoteControlMode | null;
  showsTab: boolean;
};

export function remoteStatusKey({ state, ended, hasVideo, startFailed, mode }: RemoteStatusFacts): TextKey {
  if (startFailed) return 'remoteControl.statusFailed';
  if (!mode) return 'remoteControl.statusStarting';
  if (ended) return 'remoteControl.statusEnded';
  switch (state) {
    case 'connected':
      return hasVideo ? 'remoteControl.statusLive' : 'remoteControl.statusWaitingVideo';
    case 'reconnecting':
      return 'remoteControl.statusReconnecting';
    case 'disconnected':
      return 'remoteControl.statusDisconnected';
    case 'idle':
    case 'connecting':
      return 'remoteControl.statusConnecting';
  }
}

export function remoteStatusLine(facts: RemoteStatusFacts): string {
  const { latencyMs, ended, mode, showsTab } = facts;
  return [
    t(remoteStatusKey(facts)),
    latencyMs !== null && !ended && `${latencyMs} ms`,
    mode === 'view' && t('remoteControl.viewOnly'),
    showsTab && t('remoteControl.sourceTab'),
  ]
    .filter(Boolean)
    .join(' · ');
}
