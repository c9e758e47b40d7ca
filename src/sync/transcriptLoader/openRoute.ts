/**
 * Chooses how a transcript is read. Newer machines return byte-bounded windows by sequence number, all others pages by
 * offset. Around a message, both return a page.
 */
import { machineIdForSession } from '../ops/envelope';
import { machineHasCapability } from '../socket/daemonCapabilities';
import type { DaemonInfo } from '../store/types';

/** A machine that has not reported its capabilities by then is sent a request for a page. */
export const OPEN_HELLO_WAIT_MS = 1800;

export const TRANSCRIPT_VIEW_SYNC_V2 = 'transcript-view-sync.v2';

export type TranscriptOpenRoute = 'window-v2' | 'page';

type CapabilityPorts = {
  readInfo(): DaemonInfo | undefined;
  /** Requests the capabilities, which `readInfo` then returns. */
  hello(): Promise<void>;
  waitMs?: number;
};

export async function resolveTranscriptOpenRoute({
  aroundMessageId,
  ...ports
}: CapabilityPorts & { aroundMessageId?: string }): Promise<TranscriptOpenRoute> {
  if (aroundMessageId) return 'page';
  const info = await awaitCapabilityInfo(ports);
  return info?.capabilities.includes(TRANSCRIPT_VIEW_SYNC_V2) ? 'window-v2' : 'page';
}

/** The request continues when the time is up: the next load finds its answer. */
export async function awaitCapabilityInfo({
  readInfo,
  hello,
  waitMs = OPEN_HELLO_WAIT_MS,
}: CapabilityPorts): Promise<DaemonInfo | undefined> {
  const known = readInfo();
  if (known) return known;
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, waitMs);
    const end = () => {
      clearTimeout(timer);
      resolve();
    };
    hello().then(end, end);
  });
  return readInfo();
}

export function supportsTranscriptViewSyncV2(sessionId: string): boolean {
  return machineHasCapability(machineIdForSession(sessionId), TRANSCRIPT_VIEW_SYNC_V2);
}

export function supportsTranscriptCursor(sessionId: string): boolean {
  return machineHasCapability(machineIdForSession(sessionId), 'transcript-cursor.v1');
}
