/** Whether a machine's screen can be shown and controlled from here, and the addresses that open it. */
import { t } from '@/text';

/** Daemons report this capability when a graphical desktop is running. */
const REMOTE_CONTROL_CAPABILITY = 'remote-control.native.v1';

type RemoteEntryState = { kind: 'hidden' | 'unsupported' | 'offline' | 'no-gui' | 'available' };

/** A tab of the machine's browser, which is shown instead of the whole screen. */
type RemoteSource = { targetId?: string | null; browserSessionId?: string | null };

const DESKTOPS = ['darwin', 'macos', 'win', 'linux'];
const PHONES = ['android', 'ios'];

const startsWithAny = (text: string, starts: readonly string[]) =>
  starts.some((start) => text.startsWith(start));

function isRemoteControlPlatform(platform: string | null | undefined): boolean {
  return startsWithAny((platform ?? '').toLowerCase(), DESKTOPS);
}

export function remoteEntryState({
  platform,
  online,
  decryptionFailed,
  capabilities,
}: {
  platform: string | null | undefined;
  online: boolean;
  /** Whether this device can't decrypt the machine's metadata. */
  decryptionFailed: boolean;
  /** Null until the daemon has answered. The user may try meanwhile. */
  capabilities: readonly string[] | null;
}): RemoteEntryState {
  if (decryptionFailed || !platform || startsWithAny(platform.toLowerCase(), PHONES)) {
    return { kind: 'hidden' };
  }
  if (!isRemoteControlPlatform(platform)) return { kind: 'unsupported' };
  if (!online) return { kind: 'offline' };
  if (capabilities && !capabilities.includes(REMOTE_CONTROL_CAPABILITY)) return { kind: 'no-gui' };
  return { kind: 'available' };
}

/** The reason why the machine can't be controlled, as a text for the user, or null when it can. */
export function remoteEntryReason({ kind }: RemoteEntryState): string | null {
  switch (kind) {
    case 'offline':
      return t('remoteControl.entryOffline');
    case 'unsupported':
      return t('remoteControl.entryUnsupported');
    case 'no-gui':
      return t('remoteControl.entryNoGui');
    case 'hidden':
    case 'available':
      return null;
  }
}

export function remoteRoute(
  machineId: string,
  sessionId?: string | null,
  { targetId, browserSessionId }: RemoteSource = {},
): string {
  const query = Object.entries({ sessionId, targetId, browserSessionId: targetId && browserSessionId })
    .flatMap(([key, value]) => (value ? [`${key}=${encodeURIComponent(value)}`] : []))
    .join('&');
  return `/remote/${encodeURIComponent(machineId)}${query && `?${query}`}`;
}

/** Null when the link names no machine. */
export function remoteRouteFromDeepLinkParams(params: Readonly<Record<string, unknown>>): string | null {
  const read = (key: string) => {
    const value = params[key];
    return (typeof value === 'string' && value.trim()) || null;
  };
  const machineId = read('machine');
  if (!machineId) return null;
  return remoteRoute(machineId, read('sessionId'), {
    targetId: read('targetId'),
    browserSessionId: read('browserSessionId'),
  });
}
