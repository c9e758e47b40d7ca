/** Has a machine offer one of its files as a stream through the relay. */
import { type DaemonTransportRoute, logTransportFallback, resolveSessionTransport } from '../daemonTransport';
import { type FileStream, sessionAttachmentStreamOpen, sessionFileStreamOpen } from '../ops/sessionFiles';
import type { AttachmentVariant } from './attachmentResult';

/** For the developer's log: the route that was chosen, and what failed on a shorter one. */
export type RelayRouteNote = {
  route: DaemonTransportRoute;
  fallback?: { reason: string; error?: unknown };
};

export async function openSessionFileRelay(
  sessionId: string,
  path: string,
  note?: RelayRouteNote,
): Promise<FileStream> {
  // The calls that follow then find the route decided.
  logRelay('session file', note ?? { route: await resolveSessionTransport(sessionId, 'bytes') });
  return sessionFileStreamOpen(sessionId, path);
}

export function openSessionAttachmentRelay(
  sessionId: string,
  messageId: string,
  objectId: string,
  variant: AttachmentVariant,
  note: RelayRouteNote,
): Promise<FileStream> {
  logRelay('attachment', note);
  return sessionAttachmentStreamOpen(sessionId, messageId, objectId, variant);
}

function logRelay(what: string, { route, fallback }: RelayRouteNote): void {
  if (fallback) logTransportFallback(what, 'remote-relay', fallback.reason, fallback.error);
  else if (route.kind !== 'remote-relay') logTransportFallback(what, 'remote-relay', route.reason);
}
